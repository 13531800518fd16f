/*
 * Puts an icon with a context menu into the tray and settles the application menu in the same
 * step. `installTray` hands `initTray` to `afterFirstPage` and doesn't build anything itself. The
 * entries are built once, so whether a quick tool can be chosen depends on what `quickTools` holds
 * at that moment.
 */
import { app, Menu, Tray, type MenuItemConstructorOptions, type NativeImage } from 'electron'
import { isMac, isOpenHarmony } from '../platform'
import { showMainWindow, showSettings } from '../mainWindow/bringForward'
import { quickTools, startScreenCapture, toggleQuickClient } from '../quickTools/quickTools'
import { afterFirstPage } from '../startup/afterFirstPage'
import { onQuit } from '../startup/quit'
import { getApplicationIcon, getMenuBarIcon } from '../windows/icons'
import { createMacMenu } from './macMenu'

/** The way back into the application, whose main window only hides when it is closed. */
export const installTray = (): void => afterFirstPage('initTray', 500, initTray)

function initTray(): void {
  const tray = new Tray(chooseIcon())
  // The callback also keeps a reference to the tray; an icon that nothing refers to can be garbage
  // collected and vanish while the application runs.
  onQuit(() => tray.destroy())
  tray.setToolTip('打开Ondrel')
  tray.on('click', showMainWindow)
  const entries: MenuItemConstructorOptions[] = [
    { label: '打开Ondrel', click: showMainWindow },
    // what is absent shows, but can't be chosen
    { label: '启动器', enabled: !!quickTools.quickClient, click: toggleQuickClient },
    { label: '截图提问', enabled: !!quickTools.bootCapture, click: () => startScreenCapture('menu') },
    { type: 'separator' },
    { label: '设置', click: () => void showSettings() },
  ]
  if (!isOpenHarmony) entries.push({ label: '退出Ondrel', click: () => app.quit() })
  tray.setContextMenu(Menu.buildFromTemplate(entries))
  // Without this call Electron installs a default menu; null takes it away. On macOS the editing
  // shortcuts such as copy and paste hang on the roles in the menu, so one is needed there.
  Menu.setApplicationMenu(isMac ? createMacMenu() : null)
}

function chooseIcon(): NativeImage {
  if (isMac) return getMenuBarIcon()
  return isOpenHarmony ? getApplicationIcon().resize({ width: 24, height: 24 }) : getApplicationIcon()
}
