import { getMainWindow } from '../mainWindow/accessors'
import { listen, ownPage, safeSendToWebContents } from '../messages'
import { showSettings } from '../mainWindow/bringForward'
import { openImageViewer, startScreenCapture, toggleFloatingBall, toggleQuickClient } from './quickTools'

/** Lets pages open the small tools and the settings. */
export function setupQuickToolIpc(): void {
  listen('launcher:toggle', ownPage, () => toggleQuickClient())
  listen('capture:start', ownPage, () => startScreenCapture('menu'))
  listen('settings:open', ownPage, () => showSettings())
  listen('image-viewer:open', ownPage, (_message, image) => openImageViewer(image))
  listen('floating-ball:switch', ownPage, (_message, on) => toggleFloatingBall(on))
  listen('search-engine:set-default', ownPage, (_message, engine) => {
    const window = getMainWindow()
    if (window) safeSendToWebContents(window.webContents, 'search-engine:default', engine)
  })
}
