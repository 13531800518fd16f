/*
 * Ties messages from own pages to the quick tools and the settings window. A capture asked for
 * here counts as chosen from a menu, so it starts 250 ms later.
 */
import type { Feature } from '../mainWindow/Feature'
import { showSettings } from '../mainWindow/bringForward'
import { listen, ownPage, safeSendToWebContents } from '../messages'
import { openImageViewer, startScreenCapture, toggleFloatingBall, toggleQuickClient } from './quickTools'

/** Lets pages open the small tools and the settings. */
export const installQuickToolRequests: Feature = (window) => [
  listen('launcher:toggle', ownPage, () => toggleQuickClient()),
  listen('capture:start', ownPage, () => startScreenCapture('menu')),
  listen('settings:open', ownPage, () => showSettings()),
  listen('image-viewer:open', ownPage, (_message, image) => openImageViewer(image)),
  listen('floating-ball:switch', ownPage, (_message, on) => toggleFloatingBall(on)),
  listen('search-engine:set-default', ownPage, (_message, engine) => {
    // Nothing is stored here: the choice is only passed on to the main window's page.
    safeSendToWebContents(window.webContents, 'search-engine:default', engine)
  }),
]
