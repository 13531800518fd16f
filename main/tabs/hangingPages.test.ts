/*
 * Checks how pages that don't answer are ended: endHang kills the processes of silent frames,
 * while handleHang asks the user about a site first and stops asking once the page answers. Pages,
 * frames and the dialog are fakes, and the waits end almost at once.
 */
import { EventEmitter } from 'node:events'
import { dialog, type MessageBoxOptions, type WebContents } from 'electron'
import { afterEach, expect, test, vi } from 'vitest'
import type { BrowserManager } from './BrowserManager'
import type { BrowserTab } from './BrowserTab'
import { endHang, handleHang } from './hangingPages'

vi.mock('../log/logger')
vi.mock('electron', () => ({ app: { isPackaged: false }, dialog: { showMessageBox: vi.fn() } }))
// nobody waits for the patience of the host
vi.mock('node:timers/promises', () => ({
  // The value must be passed on, as endHang and the check of each frame take `false` to mean that
  // no answer came in time.
  setTimeout: (_time: number, value: unknown) => new Promise((resolve) => setImmediate(resolve, value)),
}))
afterEach(() => vi.restoreAllMocks())

const silentFrame = (readId: () => number) => ({
  // A getter, so that reading the id of a dead frame can throw.
  get osProcessId() {
    return readId()
  },
  executeJavaScript: () => new Promise(() => {}),
})

function fail(): never {
  throw new Error('It is gone')
}

test('of frames that are silent, only those with a living process are ended', async () => {
  const kill = vi.spyOn(process, 'kill').mockImplementation((id) => id !== 11 || fail())
  // 10 is the page's own process, and 0, -1 and the throwing one count as none, so 11 and 12
  // remain; ending 11 fails, and 12 must still follow.
  const framesInSubtree = [() => 10, () => 0, () => -1, fail, () => 11, () => 12].map(silentFrame)
  const page = Object.assign(new EventEmitter(), {
    mainFrame: { osProcessId: 10, url: 'https://site.test/', framesInSubtree },
    isDestroyed: () => false,
    isCrashed: () => false,
    getURL: () => 'https://site.test/',
  })
  await endHang(page as unknown as WebContents)
  expect(kill.mock.calls).toEqual([[11], [12]])
})

type Ask = (window: unknown, options: MessageBoxOptions) => Promise<unknown>

// Answer 0 waits and 1 closes the page; the tab goes before its renderer is ended.
test.each([
  ['the user has waited once and closes it then', [0, 1], ['closed', 'ended']],
  ['it answers while the user is being asked', ['answers'], []],
] as const)('a site that hangs is asked about until %s', async (_when, answers, expected) => {
  const steps: string[] = []
  const page = Object.assign(new EventEmitter(), {
    isDestroyed: () => false,
    getURL: () => 'https://site.test/form',
    forcefullyCrashRenderer: () => steps.push('ended'),
  })
  const asking = vi.spyOn(dialog as { showMessageBox: Ask }, 'showMessageBox')
  asking.mockClear()
  for (const answer of answers)
    asking.mockImplementationOnce(async (_window, { signal, cancelId }) => {
      // The page's answer aborts the signal at once, which ends the loop without another question.
      if (answer === 'answers') page.emit('responsive')
      expect(signal?.aborted).toBe(answer === 'answers')
      return { response: answer === 'answers' ? cancelId : answer }
    })
  const manager = { mainWindow: {}, closeEndedTab: () => steps.push('closed') } as unknown as BrowserManager
  await handleHang(manager, { id: 1, page, title: '报名表', url: 'https://site.test/form' } as unknown as BrowserTab)
  expect(asking).toHaveBeenCalledTimes(answers.length)
  expect(steps).toEqual(expected)
})
