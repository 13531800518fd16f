/*
 * Checks how many windows or files a run of presses yields. Simulated mouse events reach
 * `followPresses`, which must be listening before a page is made; the tests then ask
 * `takePressForWindow` or `SiteDownloads` what that page may have.
 */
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
  // An empty list of frames makes `whoAsks` take the page itself for the asker.
  const page = Object.assign(new EventEmitter(), { mainFrame: { url: 'https://shop.test/', frames: [] } })
  const contents = page as unknown as WebContents
  app.emit('web-contents-created', {}, contents)
  const press = (clickCount: number) => void page.emit('before-mouse-event', {}, { type: 'mouseDown', clickCount })
  return { contents, press }
}

/** A number is a press, the second of a double click if it is 2; a text is an address that the page wants. */
test.each<[string, (number | string)[], string[]]>([
  ['a double click', [1, HAMMER, 2, HAMMER], [HAMMER]],
  ['a double click before the page can follow', [1, 2, HAMMER, HAMMER], [HAMMER]],
  ['a double click on what opens an empty window first', [1, 'about:blank', 2, 'about:blank'], ['about:blank']],
  ['its second press is used up', [1, HAMMER, 2, HAMMER, SAW], [HAMMER]],
  ['each press of a double click wants something else', [1, HAMMER, 2, SAW], [HAMMER, SAW]],
  ['two quick presses in different places', [1, HAMMER, 1, HAMMER], [HAMMER, HAMMER]],
])('%s', (_what, steps, opened) => {
  const { contents, press } = openShop()
  // `press` returns nothing, so the filter keeps just the addresses that may open. For 1, HAMMER,
  // 2, HAMMER the second press keeps the record of what the first has led to, and the repeated
  // address is refused.
  const windows = steps.filter((step) => (typeof step === 'number' ? press(step) : takePressForWindow(contents, step)))
  expect(windows).toEqual(opened)
})

test('a double click saves one file and asks nothing, however slow the server is', () => {
  const ask = vi.fn(() => Promise.resolve(false))
  const sites = new SiteDownloads(ask)
  const { contents, press } = openShop()
  const save = (name = 'prices.xlsx') =>
    sites.judge(contents, whoAsks(contents), { getFilename: () => name, getTotalBytes: () => 1000 })

  // Ten seconds is longer than `PRESS_LASTS`, yet still exactly one of the two saves must go
  // through.
  for (const delay of [0, 10_000]) {
    press(1)
    press(2)
    vi.advanceTimersByTime(delay)
    expect([save(), save()]).toEqual([true, false])
  }
  // two buttons may make files that look the same, and a double click may mean something of its own
  press(1)
  expect(save()).toBe(true)
  press(1)
  expect(save()).toBe(true)
  // The second half of a double click still gets a file of another name.
  press(2)
  expect(save('terms.pdf')).toBe(true)
  expect(ask).not.toHaveBeenCalled()
})
