/*
 * Describes the upload panel as a corner list of the main window; `createCornerList` builds it.
 * `right` is 65 on macOS and 75 elsewhere.
 */
import type { BrowserWindow } from 'electron'
import { isMac } from '../platform'
import type { AttachedPanel } from '../windows/AttachedPanel'
import { createCornerList } from '../windows/cornerList'

export const createUploadPanel = (mainWindow: BrowserWindow): AttachedPanel =>
  createCornerList(mainWindow, {
    title: '上传',
    role: 'none',
    route: 'upload-panel',
    width: 402,
    height: { least: 150, most: 478, ofNone: 228, ofFrame: 148, ofRow: 60 },
    right: isMac ? 65 : 75,
  })
