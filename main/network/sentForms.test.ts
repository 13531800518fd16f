import type { OnBeforeSendHeadersListenerDetails, OnErrorOccurredListenerDetails, WebContents } from 'electron'
import { expect, test, vi } from 'vitest'
import { followSentForm, isSentForm, onUnansweredForm, reportUnansweredForm } from './sentForms'

const page = vi.hoisted(() => ({ isWaitingForResponse: vi.fn() }))
vi.mock('electron', () => ({ webContents: { fromId: () => page } }))

const contents = page as unknown as WebContents
const address = 'https://shop.test/order'
const form = { webContentsId: 1, resourceType: 'mainFrame', method: 'POST', url: address }

test.each<[string, { isWaiting?: boolean } & Partial<OnErrorOccurredListenerDetails>, boolean]>([
  ['a form without an answer', {}, true],
  ['a visit', { method: 'GET' }, false],
  ['a form in a frame', { resourceType: 'subFrame' }, false],
  ['a page that goes elsewhere meanwhile', { error: 'net::ERR_ABORTED' }, false],
  ['an answer that leads where nobody may go', { error: 'net::ERR_UNSAFE_REDIRECT' }, false],
  ['an old answer that nobody has kept', { error: 'net::ERR_CACHE_MISS' }, false],
  ['an answer that breaks off', { isWaiting: false }, false],
])('%s', (_why, { isWaiting = true, ...changes }, expected) => {
  page.isWaitingForResponse.mockReturnValue(isWaiting)
  const tell = vi.fn()
  onUnansweredForm(contents, tell)
  reportUnansweredForm({ ...form, error: 'net::ERR_CONNECTION_RESET', ...changes } as OnErrorOccurredListenerDetails)
  expect(tell.mock.calls).toEqual(expected ? [[address]] : [])
})

test('an address belongs to a form until the site leads on from it', () => {
  const follow = (request: object) => followSentForm({ ...form, ...request } as OnBeforeSendHeadersListenerDetails)
  follow({})
  expect([isSentForm(contents, `${address}#top`), isSentForm(contents, 'https://shop.test/')]).toEqual([true, false])
  follow({ method: 'GET', url: 'https://shop.test/thanks' })
  expect([isSentForm(contents, address), isSentForm(contents, 'https://shop.test/thanks')]).toEqual([false, false])
})
