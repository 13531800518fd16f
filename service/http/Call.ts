import type { IncomingMessage, ServerResponse } from 'node:http'
import { type Account, ownerOfSession, requireActive } from '../account/accounts'
import type { Fault } from '../control/faults'
import { type Fields, type Pairs, toFields } from './body'
import { readCookies } from './cookies'
import { notSignedIn } from './refusal'

/** One request, read and ready to be answered. */
export class Call {
  readonly fields: Fields
  /** Without a leading slash. */
  readonly path: string

  constructor(
    readonly request: IncomingMessage,
    readonly response: ServerResponse,
    readonly url: URL,
    /** Everything that was sent, in its order. */
    readonly pairs: Pairs,
    /** What a test asked to go wrong with this call. */
    readonly fault?: Fault,
  ) {
    this.fields = toFields(pairs)
    this.path = url.pathname.slice(1)
  }

  /** The last value sent under a name, as text; empty when there was none. */
  text(name: string): string {
    const value = this.fields[name]?.at(-1)
    if (typeof value === 'string') return value
    return value === null || value === undefined || value instanceof File ? '' : JSON.stringify(value)
  }

  /** The last value of every name, as it came. */
  record(): Record<string, unknown> {
    return Object.fromEntries(Object.entries(this.fields).map(([name, values]) => [name, values.at(-1)]))
  }

  /** Every value sent under a name, whether as a list or by repetition. */
  all(name: string): unknown[] {
    return (this.fields[name] ?? []).flat()
  }

  /** The service's own origin, as the caller wrote it. */
  get origin(): string {
    return this.url.origin
  }

  /** The account that the cookies name, in whatever state; nothing when nobody is signed in. */
  get identity(): Account | undefined {
    const { ssoSessionId = '', account_id } = readCookies(this.request.headers.cookie)
    const owner = ownerOfSession(ssoSessionId)
    return owner && owner.id === account_id ? owner : undefined
  }

  /** The signed-in account; without one the call is refused. */
  requireAccount(): Account {
    if (!this.identity) throw notSignedIn()
    return requireActive(this.identity)
  }
}
