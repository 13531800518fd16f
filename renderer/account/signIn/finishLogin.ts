import type { LoginSession } from '../../../shared/channels/session'
import { tell } from '../../shell/host'
import { popups } from '../../shell/popups'

const HAND_OVER_MS = 300

/**
 * Hands a new identity to the host, which then loads every page again: this page ends with it.
 * Tells whether there was one: an answer may come without, when the whole application responds to it.
 */
export function finishLogin(session: LoginSession | undefined): boolean {
  if (!session?.ssoSessionId || !session.account_id) return false
  popups.message.success('登录成功')
  setTimeout(() => {
    // the host must hold the identity before pages ask for their state
    tell('session:signed-in', session)
    tell('client:credentials-refreshed')
    tell('session:reload-pages')
    tell('history:list-changed')
  }, HAND_OVER_MS)
  return true
}
