/** Who is signed in. Own pages write these keys of the main store, too. */
import { mainStore } from '../store/mainStore'

export const IDENTITY_KEYS = ['ssoSessionId', 'account_id'] as const

/** Tells of each sign-in and sign-out; the returned function ends that. */
export function watchIdentity(listener: () => void): () => void {
  const undo = IDENTITY_KEYS.map((key) => mainStore.watch(key, listener))
  return () => {
    for (const end of undo) end()
  }
}
