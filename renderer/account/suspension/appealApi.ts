import { appeal } from '../../../shared/service/account'
import type { ApiEnvelope } from '../../../shared/service/envelope'
import { call } from '../../shell/api/call'
import { CLIENT_ERROR, ClientError } from '../../shell/api/clientError'

/** The suspension page stands still for nobody: after this time it goes on without the answer. */
const STATUS_LIMIT_MS = 10_000

/** On the suspension page every refusal resolves, as the whole envelope. */
const refusalIn = (answer: unknown): ApiEnvelope | undefined =>
  answer instanceof Object && 'code' in answer ? (answer as ApiEnvelope) : undefined

/** Where the appeal stands, as an envelope with one of `APPEAL_CODE`. For the suspension page only. */
export const getUserStatus = async (): Promise<ApiEnvelope | undefined> =>
  refusalIn(await call(appeal.status, { timeLimit: STATUS_LIMIT_MS }))

/** Files an appeal. For the suspension page only. */
export async function submitAppeal(userFeedback: string): Promise<void> {
  const refusal = refusalIn(await call(appeal.submit, { query: { userFeedback } }))
  if (refusal) throw new ClientError(CLIENT_ERROR.business, refusal.desc, refusal)
}
