import type { MemorySwitchStatus } from '../service/account'

export interface LoginSession {
  ssoSessionId: string
  account_id: string
}

export interface SessionRequests {
  'session:sign-out': () => void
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
