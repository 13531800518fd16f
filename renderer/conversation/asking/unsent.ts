/**
 * Questions that never reached the service. Nobody else knows them, so they wait here while their conversation isn't
 * shown or its page is loaded again, and can be asked again when the user returns.
 */
import { getDefaultStore } from 'jotai'
import { userInfo } from '../../shell/state/account'
import { keepTextsForReload, textsBeforeReload } from '../../shell/state/textsAcrossReloads'
import type { ChatState } from '../ChatSession'
import type { ChatRecord, NewLineTurn } from '../records'

type Lists = Pick<ChatState, 'turns' | 'mergedList'>

interface Unsent {
  text: string
  /** How often the service had the same question before. */
  before: number
  /** How many turns, or records of the older protocol, stood before it that the service has. */
  place: number
  turn?: NewLineTurn
  /** Question and failed answer of the older protocol, newest first. */
  records?: ChatRecord[]
}

let unsent: Map<string, Unsent[]> | undefined
const known = (): Map<string, Unsent[]> =>
  (unsent ??= new Map([...textsBeforeReload('unsent')].map(([key, text]) => [key, JSON.parse(text) as Unsent[]])))
const keyOf = (chatId: string): string => `${getDefaultStore().get(userInfo)?.uid ?? ''}/${chatId}`

/** The returned function ends that. */
export const keepUnsentForReload = (): (() => void) =>
  keepTextsForReload('unsent', () => [...known()].map(([key, questions]) => [key, JSON.stringify(questions)]))

const count = ({ turns, mergedList }: Lists, text: string): number =>
  turns.filter(({ request }) => request?.message === text).length +
  mergedList.filter(({ origin, message }) => origin === 'req' && message === text).length

/** Call it whenever an answer has ended: those that failed before they began wait. */
export function keepUnsent({ chatId, ...lists }: Lists & Pick<ChatState, 'chatId'>): void {
  const all = findUnsent(lists)
  if (all.length > 0) known().set(keyOf(chatId), all)
  else known().delete(keyOf(chatId))
}

/** Oldest first, without those that were asked again since. */
export function findUnsent({ turns, mergedList }: Lists): Unsent[] {
  const failedTurns = new Set(turns.filter(({ error, cancelled, response }) => (error || cancelled) && !response?.sid))
  const failedRecords = new Set(
    mergedList.flatMap((answer, index) => {
      const isUnsent = answer.origin === 'resp' && answer.failure && !answer.sid && !answer.message
      return isUnsent && mergedList[index + 1] ? [answer, mergedList[index + 1]!] : []
    }),
  )
  const arrived = {
    turns: turns.filter((turn) => !failedTurns.has(turn)),
    mergedList: mergedList.filter((record) => !failedRecords.has(record)),
  }
  const ofTurns = [...failedTurns].flatMap((turn): Unsent[] => {
    const text = turn.request?.message ?? ''
    const earlier = turns.slice(0, turns.indexOf(turn)).filter((one) => !failedTurns.has(one))
    const before = count({ turns: earlier, mergedList: arrived.mergedList }, text)
    return count(arrived, text) > before ? [] : [{ text, before, place: earlier.length, turn }]
  })
  const ofRecords = mergedList.flatMap((answer, index): Unsent[] => {
    const question = mergedList[index + 1]
    if (answer.origin !== 'resp' || !question || !failedRecords.has(answer)) return []
    const text = question.message
    const earlier = mergedList.slice(index + 2).filter((one) => !failedRecords.has(one))
    const before = count({ turns: arrived.turns, mergedList: earlier }, text)
    return count(arrived, text) > before ? [] : [{ text, before, place: earlier.length, records: [answer, question] }]
  })
  return [...ofTurns, ...ofRecords.toReversed()]
}

/** The conversation as the service has it, with what it hasn't. */
export const withUnsent = (chatId: string, stored: Lists): Lists =>
  insertUnsent(stored, known().get(keyOf(chatId)) ?? [])

/** Each question stands where it was asked. */
export function insertUnsent(stored: Lists, questions: readonly Unsent[]): Lists {
  // a question whose connection was lost may have arrived all the same
  const missing = questions.filter(({ text, before }) => count(stored, text) <= before)
  const turns = [...stored.turns]
  const records = stored.mergedList.toReversed()
  // from the end, so that the places before stay right
  for (const { place, turn, records: pair } of missing.toReversed().toSorted((one, other) => other.place - one.place)) {
    if (turn) turns.splice(place, 0, turn)
    if (pair) records.splice(place, 0, ...pair.toReversed())
  }
  return { turns, mergedList: records.toReversed() }
}
