import { logger } from '../log/logger'
import { bringToFront } from '../windows/createWindow'
import { getBrowserManager, getMainWindow } from './accessors'

/** Brings the main window back, whether it is hidden, minimised or behind others. */
export function showMainWindow(): void {
  const window = getMainWindow()
  if (window) bringToFront(window)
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
