import type { BrowserWindow } from 'electron'
import { logger } from '../log/logger'
import { localRouteAddress } from '../pages'
import { isMac } from '../platform'
import { AttachedPanel } from '../windows/AttachedPanel'
import { createWindow } from '../windows/createWindow'

/** In pixels, with the room for the shadow. */
const WIDTH = 402
const HEIGHT = { least: 150, most: 478, ofNone: 228, ofFrame: 148, ofRow: 60 }
const RIGHT = isMac ? 65 : 75
const TOP = 80

const heightFor = (listed: number): number =>
  listed > 0 ? Math.min(HEIGHT.most, HEIGHT.ofFrame + HEIGHT.ofRow * listed) : HEIGHT.ofNone

/** The list of uploads over the main window's upper right corner. */
export const createUploadPanel = (mainWindow: BrowserWindow): AttachedPanel =>
  new AttachedPanel(mainWindow, {
    create: createPanelWindow,
    place: (main, panel) => ({ x: main.x + main.width - panel.width - RIGHT, y: main.y + TOP }),
    heightFor,
  })

function createPanelWindow(): BrowserWindow {
  const window = createWindow(
    { title: '上传', bridge: 'tab', role: 'none', endsWithSession: false, colours: 'transparent' },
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
    .loadURL(localRouteAddress('upload-panel'))
    .catch((error: unknown) => logger.error('Failed to load the upload panel:', error))
  return window
}
