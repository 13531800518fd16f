import { sendToHomePage } from '../workbench/homePage'
import { mainStore } from '../store/mainStore'

/** Tells the first tab, which reports it, that the application started or ends. */
export function reportApplicationEvent(eid: 'APP_LAUNCH_SUCCESS' | 'APP_EXIT_SUCCESS'): void {
  sendToHomePage('telemetry:event', { eid, params: { uid: mainStore.get('account_id') }, mid: 'APP' })
}
