/** The members of `electron` that the stand-in has. */
import { networkInterfaces } from 'node:os'
import { WebContents } from './contents/webContents'
import { Session } from './session/session'
import { guarded } from './shellObject'
import { NativeImage } from './system/nativeImage'

export { app } from './app/app'
export { ipcMain } from './ipcMain'
export { standIn } from './standIn'
export { clipboard, ClipboardItem } from './system/clipboard'
export { desktopCapturer } from './system/desktopCapturer'
export { dialog } from './system/dialog'
export { globalShortcut } from './system/globalShortcut'
export { Menu, MenuItem } from './system/menu'
export { nativeTheme } from './system/nativeTheme'
export { Notification } from './system/notification'
export { crashReporter, safeStorage, systemPreferences } from './system/others'
export { powerMonitor, powerSaveBlocker } from './system/power'
export { screen } from './system/screen'
export { shell } from './system/shell'
export { Tray } from './system/tray'
export { BaseWindow } from './windows/baseWindow'
export { BrowserWindow } from './windows/browserWindow'
export { View } from './windows/view'
export { WebContentsView } from './windows/webContentsView'

export const nativeImage = guarded('nativeImage', NativeImage)

/**
 * The three functions are handed over detached from their class, so they can't count on `this`
 * being `WebContents`.
 */
export const webContents = guarded('webContents', {
  getAllWebContents: WebContents.getAllWebContents,
  getFocusedWebContents: WebContents.getFocusedWebContents,
  fromId: WebContents.fromId,
})

export const session = guarded('session', {
  // A getter, so that building this object at load doesn't already ask for the default session.
  get defaultSession() {
    return Session.defaultSession
  },
  // Called through the class, which keeps `Session` as its `this`. Only the name is passed on;
  // further arguments are dropped.
  fromPartition: (name: string) => Session.fromPartition(name),
})

export const net = guarded('net', {
  // Within the arrow, `fetch` is the global one, looked up at each call, and not this member.
  fetch: (...values: Parameters<typeof fetch>) => fetch(...values),
  // Tells only whether some interface has an address beyond loopback. With loopback alone each
  // `internal` is true and the answer is false; one more address on a network card makes it true,
  // even if nothing can be reached through it.
  isOnline: () =>
    Object.values(networkInterfaces())
      .flat()
      .some((address) => address?.internal === false),
})
