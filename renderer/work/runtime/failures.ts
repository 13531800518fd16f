/** Why a task didn't go on, in words for the user. */
import { StreamRefusal } from '../../conversation'
import { CLIENT_ERROR, ClientError, isCancelled } from '../../shell/api'
import { TaskStreamHttpError } from '../stream/TaskStreamHttpError'
import type { TaskHelperEvent } from '../stream/taskEvents'

export const NETWORK_TEXT = '网络好像出了个小差。'
export const HISTORY_TEXT = '工作对话历史加载失败，请重新打开对话'
const FAILURE_TEXT = '任务助理响应失败，请稍后重试。'
const SIGNED_OUT_TEXT = '会话已过期，请重新登录。'
const TIMEOUT_TEXT = '请求超时，请检查网络连接后重试。'

const BUSY = 429

/** Only the connection was lost, the task may go on. What fails before it is sent is no such thing. */
export function isConnectionLost(error: unknown): boolean {
  if (error instanceof TaskStreamHttpError) return error.status >= 500 || error.status === BUSY
  return error instanceof TypeError // so fetch says it, also while it reads
}

export function failureTextOf(error: unknown): string {
  if (error instanceof TaskStreamHttpError) return error.status === 401 ? SIGNED_OUT_TEXT : FAILURE_TEXT
  if (error instanceof ClientError && error.code === CLIENT_ERROR.notSignedIn) return SIGNED_OUT_TEXT
  if (error instanceof ClientError && error.code === CLIENT_ERROR.transport) return NETWORK_TEXT
  if (isCancelled(error) || !(error instanceof Error)) return FAILURE_TEXT
  const { message } = error
  if (message.includes('401')) return SIGNED_OUT_TEXT
  if (/timeout/i.test(message)) return TIMEOUT_TEXT
  if (/network|fetch/i.test(message)) return NETWORK_TEXT
  return message || FAILURE_TEXT
}

/** The service refuses with an answer in place of the stream; the whole application may have to respond to it. */
export const isRefusal = (error: unknown): error is StreamRefusal => error instanceof StreamRefusal

const REASONS = [
  ['agent_exec_failed', '任务执行失败，请稍后重试。'],
  ['sandbox', '执行环境异常，请稍后重试。'],
  ['timeout', '任务执行超时，请尝试简化任务或稍后重试。'],
] as const

export function eventFailureText({ reason, content }: TaskHelperEvent): string {
  const text = typeof reason === 'string' ? reason.toLowerCase() : ''
  return REASONS.find(([part]) => text.includes(part))?.[1] ?? (content || FAILURE_TEXT)
}
