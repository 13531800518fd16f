import { app, systemPreferences } from 'electron'
import { logger } from '../log/logger'
import { answer, anyPage, listen, ownPage, programPage, safeSendToWebContents } from '../messages'
import { isTrustedRendererSender } from '../pages'
import { isOpenHarmony } from '../platform'
import type { Feature } from './Feature'

/** What pages ask of the main window, and what its title bar hears of it. */
export const installWindowRequests: Feature = (window) => {
  const tellMaximized = (isMaximized: boolean) => (): void => {
    safeSendToWebContents(window.webContents, 'window:maximized', isMaximized)
  }
  window.on('maximize', tellMaximized(true))
  window.on('unmaximize', tellMaximized(false))

  return [
    answer('window:close', programPage, () => window.close()), // hides it, see its close event
    answer('window:minimize', programPage, () => {
      logger.info('window-minimize')
      window.minimize()
    }),
    answer('window:maximize', programPage, () => (window.isMaximized() ? window.unmaximize() : window.maximize())),
    listen('window:toggle-full-screen', ownPage, () => (window.isMaximized() ? window.restore() : window.maximize())),
    listen('application:quit', programPage, () => app.quit()),
    // a refusal is an answer here, not an error
    answer('window:microphone', anyPage, (request) => isTrustedRendererSender(request) && mayUseMicrophone()),
  ]
}

async function mayUseMicrophone(): Promise<boolean> {
  if (!isOpenHarmony) return true
  try {
    return await systemPreferences.askForMediaAccess('microphone')
  } catch {
    return false
  }
}
