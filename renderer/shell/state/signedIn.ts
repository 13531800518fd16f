import { useEffect, useState } from 'react'
import { ask, onPush } from '../host'

/** The store keeps the account of who has signed out: the session tells. */
export const isSignedIn = async (): Promise<boolean> => Boolean(await ask('store:get', 'ssoSessionId'))

/** True until the host has answered, as it nearly always is. */
export function useSignedIn(): boolean {
  const [is, set] = useState(true)
  useEffect(() => {
    const look = (): void =>
      void isSignedIn().then(set, (error: unknown) => console.warn('Nobody knows who is signed in', error))
    look()
    return onPush('session:changed', look)
  }, [])
  return is
}
