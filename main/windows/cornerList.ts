import type { BrowserWindow } from 'electron'
import { AttachedPanel } from './AttachedPanel'
import { createWindow, type WindowFacts } from './createWindow'
import { loadRoute } from './loadRoute'

/** In pixels, with the room for the shadow. */
interface CornerList {
  title: string
  role: WindowFacts['role']
  /** Of the page that shows it. */
  route: string
  width: number
  height: { least: number; most: number; ofNone: number; ofFrame: number; ofRow: number }
  /** From the right edge of the main window. */
  right: number
}

const TOP = 80

const heightFor = (listed: number, { most, ofNone, ofFrame, ofRow }: CornerList['height']): number =>
  listed > 0 ? Math.min(most, ofFrame + ofRow * listed) : ofNone

/** A list over the main window's upper right corner, as high as its rows need. */
export const createCornerList = (mainWindow: BrowserWindow, list: CornerList): AttachedPanel =>
  new AttachedPanel(mainWindow, {
    create: () => createListWindow(list),
    place: (main, panel) => ({ x: main.x + main.width - panel.width - list.right, y: main.y + TOP }),
    heightFor: (listed) => heightFor(listed, list.height),
  })

function createListWindow({ title, role, route, width, height }: CornerList): BrowserWindow {
  const window = createWindow(
    { title, bridge: 'tab', role, endsWithSession: false, colours: 'transparent', small: 'panel' },
    {
      width,
      height: height.least,
      minHeight: height.least,
      maxHeight: height.most,
      resizable: false,
      maximizable: false,
      alwaysOnTop: true,
    },
  )
  window.on('blur', () => window.hide())
  void loadRoute(window.webContents, route)
  return window
}
