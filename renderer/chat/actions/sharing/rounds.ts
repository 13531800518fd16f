import {
  type ChatAnswerRecord,
  type ChatQuestionRecord,
  type ChatState,
  firstText,
  isFilm,
  isSpoken,
  type NewLineTurn,
  normalizeTurnAttachments,
} from '../../../conversation'

/** A question with its answer that can be shared. Links to older ones are made by another call: a choice holds one kind. */
export type Round =
  | { kind: 'turn'; key: string; turn: NewLineTurn }
  | { kind: 'older'; key: string; question: ChatQuestionRecord; answer: ChatAnswerRecord }

export const turnRounds = ({ turns }: ChatState): Round[] =>
  turns.flatMap((turn) => (turn.response?.sid ? { kind: 'turn', key: turn.key, turn } : []))

export const keyOfAnswer = ({ sid }: ChatAnswerRecord): string => firstText(sid)

/** Sounds and films can't be shared. */
export const canBeShared = (answer: ChatAnswerRecord): boolean =>
  keyOfAnswer(answer) !== '' && !isFilm(answer) && !isSpoken(answer)

/** Oldest first. */
export function olderRounds({ mergedList }: ChatState): Round[] {
  const rounds = mergedList.flatMap((answer, index): Round[] => {
    const question = mergedList[index + 1]
    if (answer.origin !== 'resp' || question?.origin !== 'req' || !canBeShared(answer)) return []
    if (!question.message && normalizeTurnAttachments(question).length === 0) return []
    return [{ kind: 'older', key: keyOfAnswer(answer), question, answer }]
  })
  return rounds.toReversed()
}

/** A picture book tells one story: the rounds of the topic in which this one stands. */
export function keysOfStory(rounds: readonly Round[], key: string): string[] {
  const topicOf = (round?: Round): string => (round?.kind === 'older' ? firstText(round.answer.treeId) : '')
  const topic = topicOf(rounds.find((round) => round.key === key))
  return rounds.filter((round) => topicOf(round) === topic).map((round) => round.key)
}

/** The answers in the order in which they were chosen. */
export const pagesOf = (rounds: readonly Round[], keys: Iterable<string>): ChatAnswerRecord[] =>
  [...keys].flatMap((key) => {
    const round = rounds.find((one) => one.key === key)
    return round?.kind === 'older' ? round.answer : []
  })
