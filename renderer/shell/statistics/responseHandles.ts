/** Later events of an answer (its success, its rating) carry the handle of the decision that routed it. */
import type { Id } from '../../../shared/service/endpoint'

const LIMIT = 100
const handles = new Map<string, string>()
const keyOf = (chatId: Id, reqId: Id): string => JSON.stringify([String(chatId), String(reqId)])

export function rememberDesktopResponseHandle(chatId?: Id, reqId?: Id, handle?: string): void {
  if (!chatId || !reqId || !handle) return
  handles.set(keyOf(chatId, reqId), handle)
  const [oldest] = handles.keys()
  if (handles.size > LIMIT && oldest !== undefined) handles.delete(oldest)
}

export const desktopResponseHandle = (chatId: Id, reqId: Id): string | undefined => handles.get(keyOf(chatId, reqId))

export const forgetResponseHandles = (): void => handles.clear()
