import { BUSINESS_CODE } from '../../../shared/service/envelope'
import { hasHost, tell } from '../host'
import { popups } from '../popups'
import type { Effect } from './envelopeRules'
import { clearUserAuth, safeNavigateToRoute } from './leavePage'

/** Only for who has just done something here: what a page asks by itself takes nobody away from their work. */
function tellOnDesk(): void {
  if (hasHost() && navigator.userActivation.isActive) tell('session:tell-on-desk')
}

const LATCH_MS = 5_000
const TOLD_SECONDS = 5
let leavingForSuspension = false

/** Answers to several calls tell of the suspension at once: only the first one leads there. */
async function showSuspension(): Promise<void> {
  if (leavingForSuspension) {
    console.info('[封禁处理] 导航已在进行中，跳过本次请求的导航触发')
    return
  }
  leavingForSuspension = true
  const arrived = await safeNavigateToRoute('ban')
  setTimeout(() => {
    leavingForSuspension = false
    console.info('[封禁处理] 导航防抖标志已重置')
  }, LATCH_MS)
  // whoever still stands on another page keeps the identity: without it the user would only see a sign-in page
  if (!arrived) return tellOnDesk()
  if (await clearUserAuth()) console.info('[封禁处理] 用户认证信息已清除')
  else console.error('[封禁处理] 清除用户认证信息失败:')
}

let returningToDesk = false

/** Several calls may fail so at once, or one again and again: it is told once at a time, and leads there once. */
function returnToDesk(text: string): void {
  if (returningToDesk) return
  returningToDesk = true
  popups.message.error(text, TOLD_SECONDS)
  // a message that newer ones push out doesn't tell that it has gone
  setTimeout(() => (returningToDesk = false), TOLD_SECONDS * 1000)
  void safeNavigateToRoute('desk')
}

/** The desk and the sign-in page take the event. */
function offerReopening(message: string): void {
  const detail = { message, code: BUSINESS_CODE.accountDeleted }
  const isTaken = !window.dispatchEvent(new CustomEvent('show-back-modal', { detail, cancelable: true }))
  if (!isTaken) tellOnDesk()
}

/** @param text what the service says to the user */
export function runEffect(effect: Effect, text?: string): void {
  if (effect === 'show-suspension') void showSuspension()
  else if (effect === 'return-to-desk') returnToDesk(text || '获取信息失败')
  else offerReopening(text || '您的Ondrel账号已经注销')
}
