import { systemPreferences } from 'electron'
import { getMainWindow } from './accessors'
import { logger } from '../log/logger'
import { answer, anyPage, listen, ownPage, programPage } from '../messages'
import { isTrustedRendererSender } from '../pages'
import { isOpenHarmony } from '../platform'

/** What pages ask of the main window. */
export function setupWindowIpc(): void {
  answer('window:close', programPage, () => getMainWindow()?.close()) // hides it, see its close event
  answer('window:minimize', programPage, () => {
    logger.info('window-minimize')
    getMainWindow()?.minimize()
  })
  answer('window:maximize', programPage, () => {
    const window = getMainWindow()
    if (window?.isMaximized()) window.unmaximize()
    else window?.maximize()
  })
  listen('window:toggle-full-screen', ownPage, () => {
    const window = getMainWindow()
    if (window?.isMaximized()) window.restore()
    else window?.maximize()
  })
  // a refusal is an answer here, not an error
  answer('window:microphone', anyPage, (request) => isTrustedRendererSender(request) && mayUseMicrophone())
}

async function mayUseMicrophone(): Promise<boolean> {
  if (!isOpenHarmony) return true
  try {
    return await systemPreferences.askForMediaAccess('microphone')
  } catch {
    return false
  }
}
