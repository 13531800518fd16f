/*
 * Tests `choosePlugin` against a faked service: a late result must not reach another conversation,
 * and a plugin that can't be found must be reported. The outcome is read from the atoms in jotai's
 * default store, which the code under test writes.
 */
import { getDefaultStore } from 'jotai'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { startNewConversation } from '../conversationList'
import { EMAIL_PLUGINID } from '../markdown'
import { fakeHost, fakeService } from '../shell/fakeSurroundings'
import { endShow, showForTest } from '../shell/showForTest'
import { choosePlugin } from './choosePlugin'
import { openDialogAtom, pluginInUseAtom } from './state'

const { get } = getDefaultStore()
/**
 * Marked as installed, so choosing doesn't go on to authorise it.
 */
const market = { list: [{ pluginId: EMAIL_PLUGINID, infoId: 13, installFlag: true }] }
const chosen = () => [get(pluginInUseAtom), get(openDialogAtom)?.pluginId]

beforeEach(() => {
  fakeHost()
  startNewConversation()
  showForTest(null)
})
afterEach(endShow)

test('a plugin that comes late stays out of another conversation', async () => {
  fakeService({ '': () => market })
  const choosing = choosePlugin(EMAIL_PLUGINID)
  // Begins while the market is still being asked, so the result belongs to a conversation that was
  // left.
  startNewConversation()
  await choosing
  expect(chosen()).toEqual(['', undefined])

  // The same call without a change of conversation does select and open, so the empty result above
  // comes from the change.
  await choosePlugin(EMAIL_PLUGINID)
  expect(chosen()).toEqual([EMAIL_PLUGINID, EMAIL_PLUGINID])
})

test.each([
  ['the market lacks', () => undefined],
  ['the service refuses', () => Promise.reject(new Error('down'))],
])('the user is told of a plugin that %s', async (_why, answer) => {
  fakeService({ '': answer })
  await choosePlugin(EMAIL_PLUGINID)
  await expect.element(page.getByText('插件没能打开，请稍后重试')).toBeVisible()
})
