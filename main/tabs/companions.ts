/**
 * What works beside the tabs and isn't part of them. A companion that the application doesn't have is absent; each one
 * is added to `createCompanions` when its feature is built.
 */
import type { BrowserWindow, WebContents, WebContentsView } from 'electron'
import type { BrowserManager } from './BrowserManager'

interface WindowManager {
  cleanup(): void
}

export interface Companions {
  downloadWindowManager?: WindowManager
  uploadWindowManager?: WindowManager
  settingsWindowManager?: WindowManager & { getPage(): WebContents | undefined }
  historyWindowManager?: WindowManager
  networkMonitor?: WindowManager & {
    addFailureListener(page: WebContents, tabId: number): void
    clearTabCache(tabId: number): void
  }
  /** Replace a page that couldn't be loaded by an explanation. */
  handleDnsError?(tabId: number, address: string, view: WebContentsView): void
  handleSslError?(tabId: number, address: string, description: string, view: WebContentsView): void
  injectTextSelectionScript?(view: WebContentsView, address: string, tabId: number): Promise<void>
}

export function createCompanions(_window: BrowserWindow, _tabs: BrowserManager): Companions {
  return {}
}
