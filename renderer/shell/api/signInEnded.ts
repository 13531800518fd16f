import { atom, getDefaultStore } from 'jotai'
import { account, type SignInState } from '../../../shared/service/account'
import type { ApiEnvelope } from '../../../shared/service/envelope'
import { configuration } from '../configuration'
import { ask, hasHost } from '../host'

/** The service doesn't know the signed-in session any more. `SignInEnded` tells it on every screen. */
export const signInEndedAtom = atom(false)

export const isSignInEnded = (): boolean => getDefaultStore().get(signInEndedAtom)

let checking: Promise<void> | undefined

/** A call found nobody signed in. Is that so, and news to those who were? */
export function tellSignInEnded(): Promise<void> {
  checking ??= check().finally(() => (checking = undefined))
  return checking
}

async function check(): Promise<void> {
  const wasSignedIn = hasHost() && (await ask('store:get', 'ssoSessionId').catch(() => false))
  if (wasSignedIn) getDefaultStore().set(signInEndedAtom, !(await isStillSignedIn()))
}

async function isStillSignedIn(): Promise<boolean> {
  const { method, path } = account.signInState
  try {
    const response = await fetch(`${configuration.serviceOrigin}/${path}`, { method })
    if (response.status === 401) return false
    const { data } = (await response.json()) as ApiEnvelope<SignInState>
    return data?.status === 2 || data?.status === 4
  } catch {
    return true // nobody knows: the call's own failure is told
  }
}
