import { createHash, randomBytes } from 'node:crypto'
import {
  APPEAL_CODE,
  type LoginSession,
  type MemorySwitchStatus,
  type ProfileRecord,
} from '../../shared/service/account'
import { BUSINESS_CODE } from '../../shared/service/envelope'
import { Refusal } from '../http/refusal'
import { keptMap } from '../keeping/kept'

export type AccountState = 'active' | 'deleted' | 'suspended'

export interface Account {
  id: string
  /** The phone number or e-mail that signs in. */
  name: string
  agreed: boolean
  state: AccountState
  appeal: number
  /** Whether it owns agent interfaces: 0 no, 1 unknown, 2 yes. */
  agentInterfaces: number
  /** How many files may still come today; without it, any number. */
  uploadsLeft?: number
  profile: ProfileRecord
  memory: MemorySwitchStatus
}

const MOBILE = /^1[3-9]\d{9}$/
const EMAIL = /^[^\s@]+@[^\s@]+\.[^\s@]+$/

const accounts = keptMap<string, Account>('accounts')
const endedSessions = keptMap<string, true>('ended sessions')
/** Who was last refused as suspended: the client forgets its identity before it asks about the appeal. */
const suspended = keptMap<'last', Account>('suspended')

export const isMobile = (text: string) => MOBILE.test(text)
export const isAccountName = (text: string) => MOBILE.test(text) || EMAIL.test(text)

/** Every valid name has an account; it is made when it is first asked for. */
export function accountNamed(name: string): Account {
  const known = accounts.get(name)
  if (known) return known
  const account: Account = {
    id: String(100_000_000 + (createHash('sha256').update(name).digest().readUInt32BE() % 900_000_000)),
    name,
    agreed: true,
    state: 'active',
    appeal: APPEAL_CODE.notAppealed,
    agentInterfaces: 0,
    profile: { account: name, nickname: `晴天${name.slice(-4)}`, avatar: '', gender: '', birthday: '', location: '' },
    memory: { enable: true, chatHistoryEnable: true, promptEnable: true },
  }
  accounts.set(name, account)
  return account
}

/** The session's identifier names its account, so that a sign-in outlives a restart of this service. */
export function openSession(name: string): LoginSession {
  const ssoSessionId = `${Buffer.from(name).toString('base64url')}.${randomBytes(9).toString('base64url')}`
  return { ssoSessionId, account_id: accountNamed(name).id }
}

/** Any site may say that a session has ended: only one that can have been open is remembered. */
export function endSession(session: string) {
  const name = accountNameOf(session)
  if (name && accounts.has(name)) endedSessions.set(session, true)
}

/** The account behind a session, whatever state it is in. */
export function ownerOfSession(session: string): Account | undefined {
  const name = accountNameOf(session)
  return name && !endedSessions.has(session) ? accountNamed(name) : undefined
}

/** Undefined unless `openSession` may have given it. */
function accountNameOf(session: string): string | undefined {
  const [, owner = ''] = /^([\w-]{1,400})\.[\w-]{12}$/.exec(session) ?? []
  const name = Buffer.from(owner, 'base64url').toString()
  return isAccountName(name) && Buffer.from(name).toString('base64url') === owner ? name : undefined
}

/** Refuses a deleted or suspended account with the code that the whole application answers to. */
export function requireActive(account: Account): Account {
  if (account.state === 'deleted') throw new Refusal('您的Ondrel账号已经注销', BUSINESS_CODE.accountDeleted)
  if (account.state === 'suspended') {
    suspended.set('last', account)
    throw new Refusal('您的账号已停止使用', BUSINESS_CODE.accountSuspended)
  }
  return account
}

export const suspendedAccount = () => suspended.get('last')
