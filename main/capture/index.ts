/*
 * Connects the capture page and the quick tools to one ScreenshotController. The quick tools get
 * functions for starting a capture and for asking whether the screen is held, and messages from
 * the page are passed to the controller or its Screenshots. The returned list holds the
 * controller's disposal beside what the watch and listen calls give back.
 */
import type { Feature } from '../mainWindow/Feature'
import { listen, programRoute, type SenderRule } from '../messages'
import { quickTools } from '../quickTools/quickTools'
import { watchIdentity } from '../session/identity'
import { afterFirstPage } from '../startup/afterFirstPage'
import { mainStore } from '../store/mainStore'
import { ScreenshotController } from './ScreenshotController'

export const installCapture: Feature = () => {
  const controller = new ScreenshotController()
  quickTools.bootCapture = (entry) => controller.bootCapture(entry)
  quickTools.isScreenHeld = () => controller.screenshots.holdsScreen
  // the first capture needn't wait for its page then
  afterFirstPage('capture', 3000, () => controller.screenshots.prepare())

  // A message counts only if it comes from the screenshot route and from the current capture
  // window. The page is looked up for each message, because the window can be closed and made
  // again.
  const isOnRoute = programRoute('screenshot')
  const fromCapture: SenderRule = (request) => isOnRoute(request) && request.sender === controller.screenshots.page
  return [
    () => controller.dispose(),
    watchIdentity(() => {
      // A change of identity that leaves a session in place doesn't disturb an open capture.
      if (!mainStore.get('ssoSessionId')) controller.cancel()
    }),
    listen('capture:ready', fromCapture, () => controller.screenshots.handleReady()),
    listen('capture:drawn', fromCapture, (_message, pass) => controller.screenshots.handleDrawn(pass)),
    listen('capture:cancel', fromCapture, () => controller.cancel()),
    listen('capture:copy', fromCapture, (_message, image) => void controller.copy(image)),
    listen('capture:save', fromCapture, (_message, image) => void controller.save(image)),
    listen('capture:ask', fromCapture, (_message, image, _bounds, options) => void controller.ask(image, options)),
  ]
}
