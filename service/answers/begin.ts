import { addTurn } from '../conversations/branches'
import { cutName } from '../../shared/cutName'
import { makeTurn, NEW_NAME, type Conversation, type Turn, turnsOf } from '../conversations/store'
import { joinFiles, toStoredFile } from '../files/library'
import type { EventStream } from '../http/EventStream'
import { keptMap } from '../keeping/kept'
import { AnswerRun } from './AnswerRun'
import { cutIntoPieces } from './pieces'
import { type AnswerStep, joinSteps } from './steps'

/** What was given so far by the answers that aren't over. */
const unfinished = keptMap<Turn, AnswerStep[]>('unfinished answers')

/** Answers that ended with an earlier service stay as they were, and say so. */
export function stopUnfinished() {
  const end: AnswerStep = { kind: 'failure', reason: 'service_ended', message: '回答中断了，请重新提问' }
  for (const [turn, given] of unfinished) Object.assign(turn, { steps: [...joinSteps(given), end], isStopped: true })
  unfinished.clear()
}

type Question = Pick<Turn, 'question'> & Partial<Turn>

/** Puts a question into its conversation, in the place of `instead`, and begins to answer it. */
export function beginAnswer(
  conversation: Conversation,
  { question, ...about }: Question,
  answer: AnswerStep[],
  { instead, cut = cutIntoPieces }: { instead?: Turn; cut?: typeof cutIntoPieces } = {},
): AnswerRun {
  for (const earlier of turnsOf(conversation)) {
    earlier.run?.cancel()
    delete earlier.run
  }
  const turn = { ...makeTurn(question, [], Date.now()), ...about }
  const topic = conversation.topics.at(-1)
  if (topic) {
    turn.files = joinFiles(turn.files, topic.files.splice(0).map(toStoredFile))
    addTurn(topic, turn, instead)
  }
  conversation.updatedAt = turn.askedAt
  if (conversation.name === NEW_NAME && !turn.isGreeting) conversation.name = cutName(question) || NEW_NAME

  const ids = { reqId: turn.reqId, requestId: turn.requestId, conversationId: String(conversation.id) }
  const run = new AnswerRun(ids, cut(answer, turn.reqId), question, (steps, isStopped) => {
    turn.steps = steps
    turn.isStopped = isStopped
    turn.answeredAt = conversation.updatedAt = Date.now()
    unfinished.delete(turn)
  })
  unfinished.set(turn, run.given)
  // one that is cut off tells how long it took, too
  run.listen(() => {
    turn.answeredAt = Date.now()
  })
  // not to be enumerated: it ends with the process
  Object.defineProperty(turn, 'run', { value: run, configurable: true })
  return run
}

/** Hands on everything that was sent so far and everything to come. */
export function follow(run: AnswerRun, stream: EventStream, send: Parameters<AnswerRun['listen']>[0]) {
  for (const event of run.sent) send(event)
  if (run.ended) return stream.end()
  const stop = run.listen((event) => {
    send(event)
    if (run.ended) stream.end()
  })
  stream.onClose(stop)
}
