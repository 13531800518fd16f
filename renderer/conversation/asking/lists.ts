/*
 * Computes the conversation's lists after a question is taken out, answered or amended. The same
 * records stand in two orders: mergedList is newest first, so an answer directly precedes its
 * question, while a tree's historyList is oldest first. Nothing is changed in place; the caller
 * gets new lists to put into the state.
 */
import type { ChatState } from '../ChatSession'
import type { ChatAnswerRecord, ChatQuestionRecord, ChatRecord } from '../records'
import { firstText } from '../values'

type Lists = Pick<ChatState, 'turns' | 'mergedList' | 'trees'>

const isSame = (one: ChatRecord | null, other: ChatRecord): boolean => {
  // Records without any id are never the same, or two nameless ones would match.
  const name = ({ id, reqId, sameReqId }: ChatRecord): string => firstText(id, reqId, sameReqId)
  return one !== null && name(one) !== '' && name(one) === name(other)
}

/** The conversation without a question and its answer. */
export function withoutQuestion({ turns, mergedList, trees }: Lists, question: ChatQuestionRecord): Lists {
  const place = mergedList.findIndex((record) => record.origin === 'req' && isSame(record, question))
  // With [answer, question] the place is 1 and two records go from 0 on; at place 0 there is no
  // answer and only the question goes.
  const hasAnswer = mergedList[place - 1]?.origin === 'resp'
  const last = trees.at(-1)
  // The tree loses everything from the question on, its answer included.
  const stored = last?.historyList.findIndex((record) => isSame(record, question)) ?? -1
  return {
    turns: turns.filter(({ request }) => !isSame(request, question)),
    mergedList: place < 0 ? mergedList : mergedList.toSpliced(place - Number(hasAnswer), 1 + Number(hasAnswer)),
    trees: last && stored >= 0 ? trees.with(-1, { ...last, historyList: last.historyList.slice(0, stored) }) : trees,
  }
}

/** The conversation with the answer to its newest question. */
export function withAnswer(
  { mergedList, trees }: Lists,
  answer: ChatAnswerRecord,
): Pick<Lists, 'mergedList' | 'trees'> {
  // The newest question must head mergedList here; it is already listed there, but enters the tree
  // only now, before its answer.
  const [question] = mergedList
  const last = trees.at(-1)
  const pair = question ? [question, answer] : [answer]
  return {
    mergedList: [answer, ...mergedList],
    trees: last ? trees.with(-1, { ...last, historyList: [...last.historyList, ...pair] }) : trees,
  }
}

/** The conversation with more about one answer and its question. */
export function withAmendment(
  { mergedList, trees }: Lists,
  { shownAs, sid }: ChatAnswerRecord,
  change: Partial<ChatAnswerRecord>,
  ofQuestion: Partial<ChatQuestionRecord>,
): Partial<Lists> {
  const index = mergedList.findIndex(
    (record) => record.origin === 'resp' && (shownAs ? record.shownAs === shownAs : sid && record.sid === sid),
  )
  const [answer, question] = [mergedList[index], mergedList[index + 1]]
  if (answer?.origin !== 'resp') return {}
  // Keyed by object identity, so a tree's record changes only if it is the very object that
  // mergedList holds.
  const changed = new Map<ChatRecord, ChatRecord>([[answer, { ...answer, ...change }]])
  if (question?.origin === 'req') changed.set(question, { ...question, ...ofQuestion })
  const amended = (list: ChatRecord[]): ChatRecord[] => list.map((record) => changed.get(record) ?? record)
  return {
    mergedList: amended(mergedList),
    trees: trees.map((tree) => ({ ...tree, historyList: amended(tree.historyList) })),
  }
}
