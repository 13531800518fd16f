import type { Arguments, Pushes } from '../../shared/channels'
import { getHomeView } from '../mainWindow/accessors'
import { logger } from '../log/logger'
import { safeSendToWebContents } from '../messages'
import { isRendererPage } from '../pages'

/**
 * Tells the page of the first tab, where the desk lives. The user can have sent that tab anywhere: an outside site
 * never gets the message.
 */
export function sendToHomePage<K extends keyof Pushes>(name: K, ...values: Arguments<Pushes[K]>): boolean {
  const page = getHomeView()?.webContents
  if (page && isRendererPage(page)) return safeSendToWebContents(page, name, ...values)
  logger.warn(`[消息] 首个标签页未显示桌面页面，消息未发送: ${name}`)
  return false
}
