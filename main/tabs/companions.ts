/**
 * What works beside the tabs and isn't part of them. A companion that the application doesn't have is absent; each one
 * is added to `createCompanions` when its feature is built, and cleaned up with the tabs.
 */
import type { BrowserWindow, WebContents } from 'electron'
import type { BrowserManager } from './BrowserManager'
import { NetworkMonitor } from '../connection/NetworkMonitor'

interface WindowManager {
  cleanup(): void
}

export interface Companions {
  networkMonitor: NetworkMonitor
  downloadWindowManager?: WindowManager
  uploadWindowManager?: WindowManager
  settingsWindowManager?: WindowManager & { getPage(): WebContents | undefined }
  historyWindowManager?: WindowManager
}

export function createCompanions(_window: BrowserWindow, tabs: BrowserManager): Companions {
  return { networkMonitor: new NetworkMonitor(tabs) }
}
