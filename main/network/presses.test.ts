import { EventEmitter } from 'node:events'
import { app, type WebContents } from 'electron'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { SiteDownloads } from '../downloads/SiteDownloads'
import { whoAsks } from './askers'
import { followPresses, takePressForWindow } from './presses'

vi.mock('electron', async () => ({ app: new (await import('node:events')).EventEmitter() }))

beforeAll(() => {
  vi.useFakeTimers()
  followPresses()
})
afterAll(() => void vi.useRealTimers())

const HAMMER = 'https://shop.test/hammer'
const SAW = 'https://shop.test/saw'

function openShop() {
  const page = Object.assign(new EventEmitter(), { mainFrame: { url: 'https://shop.test/', frames: [] } })
  const contents = page as unknown as WebContents
  app.emit('web-contents-created', {}, contents)
  return { contents, click: () => void page.emit('before-mouse-event', {}, { type: 'mouseDown' }) }
}

/** A number waits so many milliseconds, "click" presses the mouse, and any other text is an address that the page wants. */
test.each<[string, (number | string)[], string[]]>([
  ['a double click', ['click', HAMMER, 150, 'click', HAMMER], [HAMMER]],
  ['a double click before the page can follow', ['click', 150, 'click', HAMMER, HAMMER], [HAMMER]],
  ['two links in a hurry', ['click', HAMMER, 150, 'click', SAW], [HAMMER, SAW]],
  ['the same link a second later', ['click', HAMMER, 1000, 'click', HAMMER], [HAMMER, HAMMER]],
  ['empty windows', ['click', 'about:blank', 150, 'click', 'about:blank'], ['about:blank', 'about:blank']],
])('%s', (_what, steps, opened) => {
  const { contents, click } = openShop()
  const windows = steps.filter((step) => {
    if (typeof step === 'number') vi.advanceTimersByTime(step)
    else if (step === 'click') click()
    else return takePressForWindow(contents, step)
    return false
  })
  expect(windows).toEqual(opened)
})

test('a double click saves one file and asks nothing; a program may save the same one twice after a single click', () => {
  const ask = vi.fn(() => Promise.resolve(false))
  const sites = new SiteDownloads(ask)
  const { contents, click } = openShop()
  const save = () => sites.judge(contents, whoAsks(contents), 'https://shop.test/prices.xlsx')

  for (let time = 0; time < 3; time++) {
    click()
    click()
    expect([save(), save()]).toEqual([true, false])
    vi.advanceTimersByTime(1000)
  }
  click()
  expect([save(), save()]).toEqual([true, true])
  expect(ask).not.toHaveBeenCalled()
})
