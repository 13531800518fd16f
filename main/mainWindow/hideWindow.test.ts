import { EventEmitter } from 'node:events'
import type { BrowserWindow } from 'electron'
import { expect, test } from 'vitest'
import { hideWindow } from './hideWindow'

test.each([
  ['win32', ['event', 'shrunk', 'hidden']],
  ['darwin', ['shrunk', 'event', 'hidden']],
] as const)('on %s a window that fills the screen is hidden only after it has shrunk', async (system, expected) => {
  const steps: string[] = []
  const tell = (): void => {
    steps.push('event')
    window.emit('leave-full-screen')
  }
  const window = Object.assign(new EventEmitter(), {
    isFullScreen: () => true,
    hide: () => steps.push('hidden'),
    setFullScreen: () => {
      if (system === 'darwin') setImmediate(tell)
      else tell()
      steps.push('shrunk')
    },
  })
  hideWindow(window as unknown as BrowserWindow, system)
  await expect.poll(() => steps).toEqual(expected)
})
