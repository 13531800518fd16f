/**
 * What a person does on a real desktop, for tests and the viewer, and what the host asked of it. Only the stand-in has
 * this: `electron.standIn`.
 */
import type { Rectangle } from 'electron'
import { browser } from './chromium/browser'
import { recordedCalls } from './record'
import { attendBoxes, openBoxes, preparedAnswers } from './system/dialog'
import { pressShortcut, registeredShortcuts } from './system/globalShortcut'
import { Menu } from './system/menu'
import { nativeTheme } from './system/nativeTheme'
import { Notification } from './system/notification'
import { systemPreferences } from './system/others'
import { powerMonitor } from './system/power'
import { screen } from './system/screen'
import { Tray } from './system/tray'
import { dropFiles } from './viewer/files'
import { takePicture } from './windows/picture'

export const standIn = {
  recordedCalls,
  /** Answers of the next dialog boxes, such as `{ response: 1 }` or `{ canceled: false, filePaths: [...] }`. */
  preparedAnswers,
  /** From then on boxes stay open until they are answered, one by one, in `openBoxes`. */
  attendBoxes,
  openBoxes,
  /** The whole window as a PNG file. */
  takePicture,
  pressShortcut,
  registeredShortcuts,
  openMenu: () => Menu.open?.menu,
  trays: Tray.all,
  notifications: Notification.shown,
  setSystemDark: (dark: boolean) => nativeTheme.setSystemDark(dark),
  setIdleSeconds(seconds: number) {
    powerMonitor.idleSeconds = seconds
  },
  moveCursor(x: number, y: number) {
    screen.cursor = { x, y }
  },
  /** On the page with this number. */
  dropFiles,
  /** Puts another display beside the first one. */
  connectDisplay: (bounds: Rectangle, scaleFactor: number) => screen.connect(bounds, scaleFactor),
  /** "screen", "microphone" or "camera", as in the settings of macOS. */
  denyAccess: (type: string) => void systemPreferences.denied.add(type),
  /** Where tools connect to Chromium; empty without --remote-debugging-port. */
  debuggingAddress: () => browser.debuggingAddress,
}

export type StandIn = typeof standIn
