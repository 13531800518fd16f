import { EventEmitter } from 'node:events'
import type { BrowserWindow } from 'electron'
import { expect, test } from 'vitest'
import { hideWindow } from './hideWindow'

test.each([
  ['win32', false, ['event', 'shrunk', 'hidden']],
  ['darwin', false, ['shrunk', 'event', 'hidden']],
  ['darwin', true, ['shrunk', 'event', 'minimised']],
] as const)('on %s a window that fills the screen goes only after it has shrunk', async (system, isHeard, expected) => {
  const steps: string[] = []
  const tell = (): void => {
    steps.push('event')
    window.emit('leave-full-screen')
  }
  const window = Object.assign(new EventEmitter(), {
    isFullScreen: () => true,
    hide: () => steps.push('hidden'),
    minimize: () => steps.push('minimised'),
    setFullScreen: () => {
      if (system === 'darwin') setImmediate(tell)
      else tell()
      steps.push('shrunk')
    },
  })
  hideWindow(window as unknown as BrowserWindow, system, isHeard)
  await expect.poll(() => steps).toEqual(expected)
})
