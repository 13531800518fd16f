/*
 * Runs `whenReadyToShow` on two bare event emitters and a fake clock, to see when it shows the
 * window and that it does so once.
 */
import { EventEmitter } from 'node:events'
import type { BrowserWindow } from 'electron'
import { expect, test, vi } from 'vitest'
import { whenReadyToShow } from './whenReadyToShow'

test.each([
  ['at once when there is something to see', ['ready-to-show'], 0],
  ['a while after the load when nothing tells', ['did-stop-loading'], 3000],
  ['once when both tell', ['did-stop-loading', 'ready-to-show'], 0],
])('a window shows %s', (_when, events, delay) => {
  vi.useFakeTimers()
  const page = new EventEmitter()
  const window = Object.assign(new EventEmitter(), { webContents: page, isDestroyed: () => false })
  const show = vi.fn()
  whenReadyToShow(window as unknown as BrowserWindow, show)
  for (const name of events) (name === 'ready-to-show' ? window : page).emit(name)
  // For a delay of 3000 the clock stops at 2999, where nothing may have shown yet; for 0 it
  // doesn't move.
  vi.advanceTimersByTime(Math.max(delay - 1, 0))
  expect(show).toHaveBeenCalledTimes(delay === 0 ? 1 : 0)
  // A timer left running would show the window a second time within this minute.
  vi.advanceTimersByTime(60_000)
  expect(show).toHaveBeenCalledOnce()
  vi.useRealTimers()
})
