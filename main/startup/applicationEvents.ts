import { getHomeView } from '../accessors'
import { safeSendToWebContents } from '../messages'
import { isRendererPage } from '../pages'
import { mainStore } from '../store/mainStore'

/** Tells the first tab, which reports it, that the application started or ends. */
export function reportApplicationEvent(eid: 'APP_LAUNCH_SUCCESS' | 'APP_EXIT_SUCCESS'): void {
  const page = getHomeView()?.webContents
  // the event names the account, and the tab may have moved on to an outside site
  if (!page || !isRendererPage(page)) return
  safeSendToWebContents(page, 'telemetry:event', { eid, params: { uid: mainStore.get('account_id') }, mid: 'APP' })
}
