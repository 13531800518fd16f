/**
 * Questions that never reached the service. Nobody else knows them, so they wait here while their conversation isn't
 * shown or its page is loaded again, and can be asked again when the user returns.
 */
import { getDefaultStore } from 'jotai'
import { soundRecords } from '../../../shared/soundRecords'
import { userInfo } from '../../shell/state/account'
import { bringBack, KeptTexts } from '../../shell/state/textsAcrossReloads'
import { answerText } from '../answerText'
import type { ChatState } from '../ChatSession'
import type { ChatRecord, NewLineTurn } from '../records'
import { STOPPED } from './answerRecord'

type Lists = Pick<ChatState, 'turns' | 'mergedList'>

interface Unsent {
  text: string
  /** How often the service had the same question before. */
  before: number
  /** How many questions stood before it that the service has. */
  place: number
  turn?: NewLineTurn
  /** Question and failed answer of the older protocol, newest first. */
  records?: ChatRecord[]
}

/** By account and conversation. */
const unsent = new Map<string, Unsent[]>()
const kept = new KeptTexts('unsent', () => [...unsent].map(([key, questions]) => [key, JSON.stringify(questions)]))
const keyOf = (chatId: string): string => `${getDefaultStore().get(userInfo)?.uid ?? ''}/${chatId}`

/** With those that earlier pages have left. */
function unsentAt(key: string): Unsent[] {
  const add = (text: string) => {
    const sound = soundRecords<Unsent>(JSON.parse(text), { text: 'string', before: 'number', place: 'number' })
    unsent.set(key, [...(unsent.get(key) ?? []), ...sound])
  }
  bringBack(add, kept.take(key))
  return unsent.get(key) ?? []
}

interface Asked extends Pick<Unsent, 'text' | 'turn' | 'records'> {
  order: number
  hasArrived: boolean
}

/** The questions of both protocols, oldest first. */
function questionsOf({ turns, mergedList }: Lists): Asked[] {
  const ofTurns = turns.map((turn): Asked => {
    const { request, response, error, cancelled } = turn
    const hasArrived = !(error || cancelled) || Boolean(response?.sid)
    return { text: request?.message ?? '', order: request?.conversationOrder ?? 0, hasArrived, turn }
  })
  const ofRecords = mergedList.flatMap((question, index): Asked[] => {
    if (question.origin !== 'req') return []
    const { message: text, conversationOrder: order = 0 } = question
    const answer = mergedList[index - 1]
    // a report is a list, also without a word
    const hasText = answer?.origin === 'resp' && (answer.protocolType === 1 ? answerText(answer) : answer.message)
    const isEmpty = answer?.origin === 'resp' && !answer.sid && !hasText
    const hasEnded = isEmpty && Boolean(answer.failure || answer.answerType === STOPPED)
    return [{ text, order, hasArrived: !hasEnded, records: answer ? [answer, question] : [question] }]
  })
  return [...ofTurns, ...ofRecords.toReversed()].toSorted((one, other) => one.order - other.order)
}

const count = (questions: readonly Asked[], text: string): number =>
  questions.filter((question) => question.text === text).length

/** Call it whenever an answer has ended: those that failed before they began wait. */
export function keepUnsent({ chatId, ...lists }: Lists & Pick<ChatState, 'chatId'>): void {
  const all = findUnsent(lists)
  const key = keyOf(chatId)
  if (unsentAt(key).length === 0 && all.length === 0) return
  if (all.length > 0) unsent.set(key, all)
  else unsent.delete(key)
  kept.writeAtOnce()
}

/** Oldest first, without those that were asked again since. */
export function findUnsent(lists: Lists): Unsent[] {
  const all = questionsOf(lists)
  const arrived = all.filter(({ hasArrived }) => hasArrived)
  return all.flatMap(({ text, turn, records, hasArrived }, index): Unsent[] => {
    const earlier = all.slice(0, index).filter((one) => one.hasArrived)
    const before = count(earlier, text)
    return hasArrived || count(arrived, text) > before ? [] : [{ text, before, place: earlier.length, turn, records }]
  })
}

/** What windows that begin anew give back to the user, since no desk knows of it. */
export const unsentTexts = (lists: Lists): string[] => findUnsent(lists).map(({ text }) => text)

/** The conversation as the service has it, with what it hasn't. */
export const withUnsent = (chatId: string, stored: Lists): Lists => insertUnsent(stored, unsentAt(keyOf(chatId)))

/** Each question stands where it was asked. */
export function insertUnsent(stored: Lists, questions: readonly Unsent[]): Lists {
  const known = questionsOf(stored)
  const turns = [...stored.turns]
  const mergedList = [...stored.mergedList]
  let late = 0
  for (const { text, before, place, turn, records } of questions) {
    // a question whose connection was lost may have arrived all the same
    if (count(known, text) > before) {
      late++
      continue
    }
    // the service numbers what it has; an answer of the older protocol has a number of its own
    const next = known[place + late]
    const order = next ? next.order - 0.5 : (known.at(-1)?.order ?? 0) + 1.5
    if (turn) {
      const index = turns.findIndex(({ request }) => (request?.conversationOrder ?? 0) > order)
      const request = turn.request && { ...turn.request, conversationOrder: order }
      turns.splice(index < 0 ? turns.length : index, 0, { ...turn, request })
    }
    if (records) {
      const index = mergedList.findIndex(({ conversationOrder = 0 }) => conversationOrder <= order)
      const pair = records.map((record) => ({ ...record, conversationOrder: order }))
      mergedList.splice(index < 0 ? mergedList.length : index, 0, ...pair)
    }
  }
  return { turns, mergedList }
}
