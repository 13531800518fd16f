/*
 * Spreads the work that can wait over timers of 500, 800 and 1500 milliseconds, each of which
 * skips its step once the application is ending and logs a failure without touching the others.
 */
import type { BrowserWindow } from 'electron'
import { logger } from '../log/logger'
import { initAutoStart } from '../preferences/autoStart'
import { initTray } from '../tray/tray'
import { installContextMenu } from '../windows/contextMenu'
import { quickTools, startScreenCapture, toggleQuickClient } from '../quickTools/quickTools'
import { setupWindows } from './setupWindows'
import { markStartupPerformance } from './performance'
import { isEnding } from './quit'

let isStarted = false

/** Does, once in a process, what would only slow down the first page if it came before it. */
export function runDeferredSteps(window: BrowserWindow, canInspect: boolean): void {
  // A later call does nothing, even with another window.
  if (isStarted) return
  isStarted = true
  after(500, 'initTray', () => {
    initTray({
      toggleLauncher: quickTools.quickClient && toggleQuickClient,
      captureScreen: quickTools.bootCapture && (() => startScreenCapture('menu')),
    })
    initAutoStart()
  })
  after(800, 'setupWindows', setupWindows)
  after(1500, 'setupContextMenu', () => {
    markStartupPerformance('networkMonitorStarted')
    // The window may have been closed in the 1.5 seconds before this runs.
    if (!window.isDestroyed()) installContextMenu(window.webContents, canInspect)
  })
}

function after(delay: number, name: string, step: () => void | Promise<void>): void {
  const run = async (): Promise<void> => {
    if (isEnding()) return
    try {
      // Awaited so that a rejected promise ends in the same log as a thrown error.
      await step()
    } catch (error) {
      logger.warn(`${name} 初始化失败:`, error)
    }
  }
  setTimeout(() => void run(), delay)
}
