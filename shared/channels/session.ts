import type { MemorySwitchStatus } from '../service/account'

export interface LoginSession {
  ssoSessionId: string
  account_id: string
}

export interface SessionRequests {
  'session:sign-out': () => void
  /** The service doesn't know the session any more: it ends as by a sign-out, and the sign-in page comes forward. */
  'session:sign-in-again': () => void
  /** Ends as a sign-out does, and forgets the account with what is kept of it. */
  'session:account-deleted': (account: string) => void
  /** Forgets the identity of a suspended account. */
  'session:clear': () => { success: boolean; clearedKeys?: string[]; error?: string }
}
export interface SessionNotices {
  'session:signed-in': (session: LoginSession) => void
  /** The signed-in account changed: every page loads again. */
  'session:reload-pages': () => void
  'session:avatar-changed': () => void
  /** The account is suspended or deleted, and this page has no room for it: the desk comes forward, and learns it by itself. */
  'session:tell-on-desk': () => void
  /** What the service has just said of the account's memory. */
  'session:memory-switched': (switches: MemorySwitchStatus) => void
}
export interface SessionPushes {
  /** To every own page: somebody has signed in or out. */
  'session:changed': () => void
  'session:identity': (session: LoginSession) => void
  'session:sign-in-success': () => void
  'session:user-info-changed': () => void
  /** To every other page of the page program. */
  'session:memory-switches': (switches: MemorySwitchStatus) => void
}
