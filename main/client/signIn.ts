import { getMainWindow } from '../mainWindow/accessors'
import { listen, ownPage, safeSendToWebContents } from '../messages'
import { scheduleLoginSuccessTrack } from '../statistics'
import { mainStore } from '../store/mainStore'
import { sendToHomePage } from '../workbench/homePage'

/** Takes over the identity of a sign-in: from then on it goes with the requests of every own page. */
export function setupSignIn(): void {
  listen('session:signed-in', ownPage, (_message, session) => {
    const { ssoSessionId, account_id } = session
    const isNew = mainStore.get('ssoSessionId') !== ssoSessionId || mainStore.get('account_id') !== account_id
    sendToHomePage('session:identity', session)
    const window = getMainWindow()
    if (window) safeSendToWebContents(window.webContents, 'session:sign-in-success')
    mainStore.set('ssoSessionId', ssoSessionId)
    mainStore.set('account_id', account_id)
    if (isNew) scheduleLoginSuccessTrack()
  })
}
