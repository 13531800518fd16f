import { useState } from 'react'
import type { LoginSession } from '../../../shared/channels/session'
import { CLIENT_ERROR, ClientError, isCancelled } from '../../shell/api'
import { popups } from '../../shell/popups'
import { finishLogin } from './finishLogin'

/** Tells why a request failed: a refusal in the page's own words, a missing answer as what it is. */
export function showRefusal(error: unknown, refusal: string): void {
  if (isCancelled(error)) return
  const isUnanswered = error instanceof ClientError && error.code === CLIENT_ERROR.transport
  popups.message.error(isUnanswered ? error.msg : refusal)
}

/** Runs one sign-in at a time. After a success it stays busy, since every page is about to load again. */
export function useSignIn(refusal: string) {
  const [isBusy, setBusy] = useState(false)

  /** Resolves false when the service refused. */
  const signIn = async (ask: () => Promise<LoginSession | undefined>): Promise<boolean> => {
    setBusy(true)
    try {
      if (finishLogin(await ask())) return true
    } catch (error) {
      showRefusal(error, refusal)
      setBusy(false)
      return !(error instanceof ClientError) || error.code === CLIENT_ERROR.transport
    }
    setBusy(false)
    return true
  }
  return { isBusy, signIn }
}
