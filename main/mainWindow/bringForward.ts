import { getBrowserManager, getMainWindow } from './accessors'
import { logger } from '../log/logger'

/** Brings the main window back, whether it is hidden, minimised or behind others. */
export function showMainWindow(): void {
  const window = getMainWindow()
  if (window?.isMinimized()) window.restore()
  window?.show()
  window?.focus()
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
