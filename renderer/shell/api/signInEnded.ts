import { atom, getDefaultStore } from 'jotai'
import { ask, hasHost } from '../host'

/** The service doesn't know the signed-in session any more. `SignInEnded` tells it on every screen. */
export const signInEndedAtom = atom(false)

export const isSignInEnded = (): boolean => getDefaultStore().get(signInEndedAtom)

/** A call found nobody signed in. That is news only for those who were. */
export async function tellSignInEnded(): Promise<void> {
  const wasSignedIn = hasHost() && (await ask('store:get', 'ssoSessionId').catch(() => false))
  if (wasSignedIn) getDefaultStore().set(signInEndedAtom, true)
}
