import type { WebContents } from 'electron'
import { localRouteAddress } from '../pages'
import { logger } from '../log/logger'

/** Loads a screen of the page program. That its window was closed before it was there is no failure. */
export const loadRoute = (page: WebContents, route: string): Promise<void> =>
  page.loadURL(localRouteAddress(route)).catch((error: unknown) => {
    if (!page.isDestroyed()) logger.error(`Failed to load "${route}":`, error)
  })
