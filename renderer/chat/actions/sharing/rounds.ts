import {
  type ChatAnswerRecord,
  type ChatQuestionRecord,
  type ChatState,
  firstText,
  isMediaAnswer,
  isSpoken,
  type NewLineTurn,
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
  keyOfAnswer(answer) !== '' && !isMediaAnswer(answer) && !isSpoken(answer)

/** Oldest first. */
export function olderRounds({ mergedList }: ChatState): Round[] {
  const rounds = mergedList.flatMap((answer, index): Round[] => {
    const question = mergedList[index + 1]
    if (answer.origin !== 'resp' || question?.origin !== 'req' || !question.message || !canBeShared(answer)) return []
    return [{ kind: 'older', key: keyOfAnswer(answer), question, answer }]
  })
  return rounds.toReversed()
}
