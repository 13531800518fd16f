import type { Feature } from '../mainWindow/Feature'
import { showSettings } from '../mainWindow/bringForward'
import { listen, ownPage, safeSendToWebContents } from '../messages'
import { openImageViewer, startScreenCapture, toggleFloatingBall, toggleQuickClient } from './quickTools'

/** Until the menu in which the capture was chosen has left the screen. */
const FADING_TIME = 250

/** Lets pages open the small tools and the settings. */
export const installQuickToolRequests: Feature = (window) => [
  listen('launcher:toggle', ownPage, () => toggleQuickClient()),
  listen('capture:start', ownPage, () => void setTimeout(() => startScreenCapture('menu'), FADING_TIME)),
  listen('settings:open', ownPage, () => showSettings()),
  listen('image-viewer:open', ownPage, (_message, image) => openImageViewer(image)),
  listen('floating-ball:switch', ownPage, (_message, on) => toggleFloatingBall(on)),
  listen('search-engine:set-default', ownPage, (_message, engine) => {
    safeSendToWebContents(window.webContents, 'search-engine:default', engine)
  }),
]
