/** Who is counted, and how the host proves it to the service. */
import type { JsonStore } from '../store/jsonStore'

const MAX_ANSWER_BYTES = 65_536
const VERIFICATION_LIMIT = 8000

export interface StatisticsAccount {
  account: string
  session: string
  cookie: string
}

/**
 * Undefined means that nobody can be counted: a value is missing, of another type or malformed.
 * The account allows no semicolon, so it can't end its cookie pair early.
 */
export function readStatisticsAccount(store: Pick<JsonStore, 'get'>): StatisticsAccount | undefined {
  const account = store.get('account_id')
  const session = store.get('ssoSessionId')
  if (typeof account !== 'string' || !/^[A-Za-z0-9_.:-]{1,128}$/.test(account)) return undefined
  // Printable ASCII without spaces, so no line break gets into the header.
  if (typeof session !== 'string' || !/^[!-~]{1,4096}$/.test(session)) return undefined
  return { account, session, cookie: `account_id=${account};ssoSessionId=${session}` }
}

/** Reads an answer whose length nobody vouches for. */
export async function readLimitedJson(answer: Response): Promise<unknown> {
  if (!answer.body) throw new Error('statistics_response_empty')
  const pieces: Uint8Array[] = []
  let size = 0
  // leaving the loop early cancels the body
  for await (const piece of answer.body) {
    size += piece.length
    // Checked before the piece is kept: exactly 65,536 bytes pass, one more throws.
    if (size > MAX_ANSWER_BYTES) throw new Error('statistics_response_oversize')
    pieces.push(piece)
  }
  // Decoded only once joined, because a UTF-8 character may be split between two pieces.
  return JSON.parse(Buffer.concat(pieces).toString('utf8')) as unknown
}

export interface Verification {
  serviceOrigin: string
  clientType: number
  version: string
  fetch: typeof fetch
}

/** Whether the service knows the sign-in and the user has accepted the agreement. */
export async function verifyStatisticsSession(
  { account, cookie }: StatisticsAccount,
  isCurrent: () => boolean,
  { serviceOrigin, clientType, version, fetch }: Verification,
): Promise<boolean> {
  const answer = await fetch(`${serviceOrigin}/zidezeze/userInfo`, {
    headers: { Cookie: cookie, clientType: String(clientType), Version: version, accept: 'application/json' },
    redirect: 'error',
    signal: AbortSignal.timeout(VERIFICATION_LIMIT),
  })
  if (!answer.ok) {
    // The unread body is cancelled to release the connection.
    await answer.body?.cancel()
    return false
  }
  const { code, data } = (await readLimitedJson(answer)) as {
    code?: unknown
    data?: { userAgreement?: unknown; userInfo?: { uid?: string | number } }
  }
  // isCurrent is asked after the reading, as the identity may have changed meanwhile. The uid may
  // be a number: 42 matches the account '42'.
  return isCurrent() && code === 0 && String(data?.userInfo?.uid) === account && data?.userAgreement === 1
}

interface BindingSource {
  endpoint: string
  account: StatisticsAccount
  isCurrent: () => boolean
  StaleError: new (message?: string) => Error
  fetch: typeof fetch
}

/** Exchanges the sign-in for a binding that the statistics service understands. */
export function createAccountSession({ endpoint, account, isCurrent, StaleError, fetch }: BindingSource) {
  const requireCurrent = (): void => {
    if (!isCurrent()) throw new Error('statistics_account_changed')
  }
  return async (body: unknown, signal: AbortSignal): Promise<{ binding: string }> => {
    requireCurrent()
    const answer = await fetch(`${endpoint}/account/v1/session`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', Cookie: account.cookie },
      body: JSON.stringify(body),
      redirect: 'error',
      signal,
    })
    // Cancelled before the next line throws, which would leave the body unread.
    if (!isCurrent()) await answer.body?.cancel()
    requireCurrent()
    if (!answer.ok) {
      // A refusal that can't be parsed counts as one without a code, so it still ends in the
      // ordinary error.
      const refusal = (await readLimitedJson(answer).catch(() => undefined)) as { code?: unknown } | undefined
      const isStale = refusal?.code === 'business_binding_expired' || refusal?.code === 'identity_request_conflict'
      // StaleError needs both status 409 and one of the two codes; a 403 with the same code gives
      // the general error.
      throw answer.status === 409 && isStale ? new StaleError() : new Error('statistics_account_unavailable')
    }
    const { account_binding: binding } = (await readLimitedJson(answer)) as { account_binding?: unknown }
    // Asked again because reading the body took another wait.
    requireCurrent()
    if (typeof binding !== 'string') throw new Error('statistics_account_changed')
    return { binding }
  }
}
