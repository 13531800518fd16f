import { EventEmitter } from 'node:events'
import type { WebContents } from 'electron'
import { afterEach, expect, test, vi } from 'vitest'
import { endHang } from './hangingPages'

vi.mock('../log/logger')
vi.mock('electron', () => ({ app: { isPackaged: false } }))
// nobody waits for the patience of the host
vi.mock('node:timers/promises', () => ({
  setTimeout: (_time: number, value: unknown) => new Promise((resolve) => setImmediate(resolve, value)),
}))
afterEach(() => vi.restoreAllMocks())

const silentFrame = (readId: () => number) => ({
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
