import type { BrowserWindow, Rectangle } from 'electron'
import { logger } from '../log/logger'
import { localRouteAddress } from '../pages'
import { isMac } from '../platform'
import { AttachedPanel } from '../windows/AttachedPanel'
import { createWindow } from '../windows/createWindow'

/** In pixels, with the room for the shadow. */
const WIDTH = 390
const HEIGHT = { least: 150, most: 600, ofNone: 210, ofFrame: 130, ofRow: 65 }
const RIGHT = isMac ? 65 : 155
const TOP = 80

export const heightFor = (listed: number): number =>
  listed > 0 ? Math.min(HEIGHT.most, HEIGHT.ofFrame + HEIGHT.ofRow * listed) : HEIGHT.ofNone

/** The list of downloads over the main window's upper right corner. */
export const createDownloadPanel = (mainWindow: BrowserWindow): AttachedPanel =>
  new AttachedPanel(mainWindow, {
    create: createPanelWindow,
    place: (main: Rectangle, panel) => ({ x: main.x + main.width - panel.width - RIGHT, y: main.y + TOP }),
    heightFor,
  })

function createPanelWindow(): BrowserWindow {
  const window = createWindow(
    { title: '下载', bridge: 'tab', role: 'downloads', endsWithSession: false, colours: 'transparent' },
    {
      width: WIDTH,
      height: HEIGHT.least,
      minHeight: HEIGHT.least,
      maxHeight: HEIGHT.most,
      resizable: false,
      maximizable: false,
      skipTaskbar: true,
      alwaysOnTop: true,
    },
  )
  window.on('blur', () => window.hide())
  window
    .loadURL(localRouteAddress('download-panel'))
    .catch((error: unknown) => logger.error('Failed to load the download panel:', error))
  return window
}
