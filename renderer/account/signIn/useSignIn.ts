import { useState } from 'react'
import type { LoginSession } from '../../../shared/channels/session'
import { CLIENT_ERROR, ClientError, isTold } from '../../shell/api'
import { popups } from '../../shell/popups'
import { finishLogin } from './finishLogin'

/**
 * Tells why a request failed: a refusal in the page's own words, a missing answer as what it is.
 * Answers whether the service refused.
 */
export function showRefusal(error: unknown, refusal: string): boolean {
  if (isTold(error)) return false
  if (error instanceof ClientError && error.code === CLIENT_ERROR.transport) {
    popups.message.error(error.msg)
    return false
  }
  popups.message.error(refusal)
  return true
}

/** Runs one sign-in at a time. After a success it stays busy, since every page is about to load again. */
export function useSignIn(refusal: string) {
  const [isBusy, setBusy] = useState(false)

  /** Resolves whether the service refused. */
  const signIn = async (ask: () => Promise<LoginSession | undefined>): Promise<boolean> => {
    setBusy(true)
    try {
      if (!finishLogin(await ask())) setBusy(false)
      return false
    } catch (error) {
      setBusy(false)
      return showRefusal(error, refusal)
    }
  }
  return { isBusy, signIn }
}
