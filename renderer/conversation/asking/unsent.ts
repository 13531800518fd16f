/**
 * Questions that never reached the service. Nobody else knows them, so they wait here while their conversation isn't
 * shown, and can be asked again when the user returns.
 */
import { getDefaultStore } from 'jotai'
import { userInfo } from '../../shell/state/account'
import type { ChatState } from '../ChatSession'
import type { ChatRecord, NewLineTurn } from '../records'

type Lists = Pick<ChatState, 'turns' | 'mergedList'>

interface Unsent {
  text: string
  /** How often the conversation had the same question before. */
  before: number
  turn?: NewLineTurn
  /** Question and failed answer of the older protocol, newest first. */
  records?: ChatRecord[]
}

const unsent = new Map<string, Unsent[]>()
const keyOf = (chatId: string): string => `${getDefaultStore().get(userInfo)?.uid ?? ''}/${chatId}`

const count = ({ turns, mergedList }: Lists, text: string): number =>
  turns.filter(({ request }) => request?.message === text).length +
  mergedList.filter(({ origin, message }) => origin === 'req' && message === text).length

/** Call it whenever an answer has ended: those that failed before they began wait. */
export function keepUnsent({ chatId, ...lists }: Lists & Pick<ChatState, 'chatId'>): void {
  const failedTurns = lists.turns
    .filter(({ error, cancelled, response }) => (error || cancelled) && !response?.sid)
    .map((turn) => ({ text: turn.request?.message ?? '', turn }))
  const failedRecords = lists.mergedList.flatMap((answer, index) => {
    const question = lists.mergedList[index + 1]
    const isUnsent = answer.origin === 'resp' && answer.failure && !answer.sid && !answer.message
    return isUnsent && question ? [{ text: question.message, records: [answer, question] }] : []
  })
  const all = [...failedTurns, ...failedRecords].map((one) => ({ ...one, before: count(lists, one.text) - 1 }))
  if (all.length > 0) unsent.set(keyOf(chatId), all)
  else unsent.delete(keyOf(chatId))
}

/** The conversation as the service has it, with what it hasn't. */
export function withUnsent(chatId: string, stored: Lists): Lists {
  // a question whose connection was lost may have arrived all the same
  const missing = (unsent.get(keyOf(chatId)) ?? []).filter(({ text, before }) => count(stored, text) <= before)
  return {
    turns: [...stored.turns, ...missing.flatMap(({ turn }) => turn ?? [])],
    mergedList: [...missing.flatMap(({ records }) => records ?? []), ...stored.mergedList],
  }
}
