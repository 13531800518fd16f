import type { LoginSession, UpdateInfo } from '../../shared/service/account'
import type { AgentDetails } from '../../shared/service/agents'
import type { Id } from '../../shared/service/endpoint'
import type { ApiEnvelope } from '../../shared/service/envelope'
import type { AccountState } from '../account/accounts'
import type { Fault } from './faults'
import type { RequestRecord } from './records'

export interface AccountWish {
  /** A mobile number or an e-mail. */
  account: string
  /** Whether the user agreement counts as accepted. */
  agreed?: boolean
  state?: AccountState
  /** An `APPEAL_CODE`. */
  appeal?: number
  /** Whether it owns agent interfaces: 0 no, 1 unknown, 2 yes. */
  agentInterfaces?: number
  /** Files that it may still upload; the next one is refused. */
  uploadsLeft?: number
  /** Replaces the conversations by so many, each with so many turns, or each with its own number of them. */
  conversations?: number
  turns?: number | number[]
  /** Replaces its general memories by so many. */
  memories?: number
  /** Replaces its notes by so many. */
  notes?: number
  /** Adds so many files to its personal space. */
  spaceFiles?: number
  /** How many agents the market holds, for everybody. */
  agents?: number
  /** Adds a conversation of so many answers in the older protocol, of all kinds. */
  olderTurns?: number
  /** Adds one whose document has a conversation of so many messages in the writing editor. */
  editorMessages?: number
}

/** The control interface of a running service, for tests and demonstrations. */
export function controlOf(origin: string) {
  const call = async <T = void>(method: string, path: string, body?: object): Promise<T> => {
    const response = await fetch(`${origin}/${path}`, {
      method,
      ...(body && { headers: { 'Content-Type': 'application/json' }, body: JSON.stringify(body) }),
    })
    const { code, desc, data } = (await response.json()) as ApiEnvelope<T>
    if (code !== 0) throw new Error(`${method} ${path}: ${desc}`)
    return data as T
  }
  return {
    fail: (fault: Fault) => call('POST', 'control/faults', fault),
    clearFaults: () => call('DELETE', 'control/faults'),
    requests: (path = '') => call<RequestRecord[]>('GET', `control/requests?path=${encodeURIComponent(path)}`),
    /** 1 is a pace to read along with, 100 a hundred times as fast. */
    setSpeed: (speed: number) => call('POST', 'control/speed', { speed }),
    /** Lets it write null in every optional field that is missing or empty. */
    setNulls: (on: boolean) => call('POST', 'control/nulls', { on }),
    setAccount: (wish: AccountWish) => call('POST', 'control/accounts', wish),
    /** Announces a newer version, whose package can be had. */
    setNewerVersion: (version: UpdateInfo) => call('POST', 'control/update', version),
    /** Says what an agent is. 2442299 is the one that a desk opens with `initPage=bot_deep_inference`. */
    setAgent: (agent: AgentDetails & { botId: Id }) => call('POST', 'control/agents', agent),
    /** A session without the way through the sign-in page. */
    signIn: (account: string) => call<LoginSession>('POST', 'control/sessions', { account }),
    /** As new: no requests, faults, accounts or conversations. */
    reset: () => call('POST', 'control/reset'),
  }
}
