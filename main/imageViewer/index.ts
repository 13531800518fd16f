/*
 * Opens a picture in a small window above the others and closes it when it loses the focus or its
 * page asks. The address is sent only after the page has reported that it is ready, and only then
 * is the window shown.
 */
import { screen } from 'electron'
import type { Feature } from '../mainWindow/Feature'
import { listen, programRoute, safeSendToWebContents, type SenderRule } from '../messages'
import { quickTools } from '../quickTools/quickTools'
import { mainStore } from '../store/mainStore'
import { createWindow } from '../windows/createWindow'
import { loadRoute } from '../windows/loadRoute'
import { centreIn } from '../windows/placement'

const SIZE = { width: 750, height: 580 }

/** Each picture has a window of its own, which goes with the focus. */
function openImageViewer(address: unknown): void {
  // Anything but a string with one of these four schemes opens nothing; a file: address, for
  // instance, is ignored.
  if (typeof address !== 'string' || !/^(https?|data|blob):/i.test(address)) return
  const { workArea } = screen.getDisplayNearestPoint(screen.getCursorScreenPoint())
  const window = createWindow(
    { bridge: 'index', role: 'none', endsWithSession: true, colours: 'transparent' },
    { ...centreIn(workArea, SIZE, SIZE), resizable: false },
  )
  // also above the result of a capture, from which it may have been opened
  window.setAlwaysOnTop(true, 'screen-saver')
  const page = window.webContents
  const close = (): void => {
    // Both the page and the blur event can ask for closing, and a destroyed window must not be
    // called again.
    if (!window.isDestroyed()) window.close()
  }
  const isOnRoute = programRoute('viewimg')
  // Ties the listeners to this window's page, since another viewer would have the same route.
  const fromViewer: SenderRule = (request) => isOnRoute(request) && request.sender === page
  const unlisten = [
    listen('image-viewer:ready', fromViewer, () => {
      safeSendToWebContents(page, 'image-viewer:image', address)
      window.show()
    }),
    listen('image-viewer:close', fromViewer, close),
  ]
  window.on('blur', close)
  window.once('closed', () => {
    // Without this, each picture opened would leave two listeners behind.
    for (const end of unlisten) end()
    mainStore.set('isShowImageViewer', 'false')
  })
  void loadRoute(window.webContents, 'viewimg')
}

export const installImageViewer: Feature = () => {
  quickTools.openImageViewer = openImageViewer
  return []
}
