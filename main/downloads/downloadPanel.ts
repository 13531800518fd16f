/*
 * Sets up the list of downloads as a corner panel of the main window, with its route, sizes and a
 * `right` value that differs on macOS.
 */
import type { BrowserWindow } from 'electron'
import { isMac } from '../platform'
import type { AttachedPanel } from '../windows/AttachedPanel'
import { createCornerList } from '../windows/cornerList'

export const createDownloadPanel = (mainWindow: BrowserWindow): AttachedPanel =>
  createCornerList(mainWindow, {
    title: '下载',
    role: 'downloads',
    route: 'download-panel',
    width: 390,
    height: { least: 150, most: 600, ofNone: 210, ofFrame: 130, ofRow: 65 },
    right: isMac ? 65 : 155,
  })
