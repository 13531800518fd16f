import { atom, getDefaultStore } from 'jotai'
import { agents } from '../../shared/service/agents'
import type { Id } from '../../shared/service/endpoint'
import { firstText } from '../conversation'
import { call } from '../shell/api/call'
import { configuration } from '../shell/configuration'
import { ask } from '../shell/host'

/** The agents that the service recommends to the user. No screen shows them. */
export const userRecomInfoAtom = atom<unknown>(null)

async function getUserRecommend(uid: number): Promise<unknown> {
  const [account, session] = await Promise.all([ask('store:get', 'account_id'), ask('store:get', 'ssoSessionId')])
  const isDevelopment = /dev|localhost/.test(configuration.serviceOrigin)
  return call(isDevelopment ? agents.forUserInDevelopment : agents.forUser, {
    body: { uid },
    headers: { UserCookie: `account_id=${firstText(account)};ssoSessionId=${firstText(session)}` },
  })
}

/** Nobody waits for them, and a failure is nothing to tell the user. */
export function loadAgentRecommendations(uid: Id): void {
  getUserRecommend(Number(uid)).then(
    (recommended) => getDefaultStore().set(userRecomInfoAtom, recommended ?? null),
    (error: unknown) => console.warn('No agents were recommended', error),
  )
}
