import { ask } from '../shell/host'
import { popups } from '../shell/popups'

/** Ends the session: the host loads every page again. False: it didn't, and the user has been told. */
export async function signOut(): Promise<boolean> {
  try {
    await ask('session:sign-out')
    return true
  } catch {
    void popups.message.error('退出登录失败，请重试')
    return false
  }
}
