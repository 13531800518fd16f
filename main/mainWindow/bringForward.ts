import { logger } from '../log/logger'
import { quickTools } from '../quickTools/quickTools'
import { bringToFront } from '../windows/createWindow'
import { getBrowserManager, getMainWindow } from './accessors'

/** Brings the main window back, whether it is hidden, minimised or behind others. */
export function showMainWindow(): void {
  const window = getMainWindow()
  if (window) bringToFront(window)
}

/** For what was begun in a small window and goes on on the desk: the launcher would lie over it. */
export function showDeskWindow(): void {
  quickTools.quickClient?.hide()
  showMainWindow()
}

/** Shows the settings in a tab of the main window. */
export async function showSettings(): Promise<void> {
  showMainWindow()
  try {
    await getBrowserManager()?.openActiveTab(null, 'settings')
  } catch (error) {
    logger.info('Failed to create initial tab:', error)
  }
}
