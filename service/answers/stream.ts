import { answerStreams } from '../../shared/service/answerStreams'
import { conversations, taskAssistant } from '../../shared/service/conversations'
import { BUSINESS_CODE } from '../../shared/service/envelope'
import type { StoredFile } from '../../shared/service/files'
import { conversationNamed, listOf } from '../conversations/routes'
import { makeTurn, NEW_NAME, turnsOf } from '../conversations/store'
import type { Call } from '../http/Call'
import { EventStream } from '../http/EventStream'
import { Refusal } from '../http/refusal'
import { answers, type Route } from '../http/routes'
import { outlinePage, summarisePage } from './aboutPages'
import { AnswerRun } from './AnswerRun'
import { chooseAnswer } from './choose'
import { legacyFrames } from './legacyFrames'
import { speedOf } from './speed'
import type { AnswerStep } from './steps'

/** A connection may be lost on the last word: an answer can be had again for a while after its end. */
const REPLAYABLE_MS = 60_000
const HEARTBEAT_MS = 5_000
const NAME_LENGTH = 30

/** An event stream has no envelope to refuse in. */
const streams =
  (answer: (call: Call) => void | Promise<void>): Route['answer'] =>
  async (call) => {
    try {
      await answer(call)
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      call.response.writeHead(error.code === BUSINESS_CODE.notSignedIn ? 401 : 404).end()
    }
  }

export const streamRoutes: Route[] = [
  { ...answerStreams.ask, answer: streams(ask) },
  { ...answerStreams.askAgain, answer: streams(askAgain) },
  { ...answerStreams.mindMap, answer: streams(drawMindMap) },
  { ...answerStreams.reconnect, answer: streams(reconnect) },
  answers(answerStreams.cancel, (call) => {
    const turns = listOf(call).flatMap(turnsOf)
    const turn = turns.find(({ requestId }) => requestId === call.text('requestId'))
    if (!turn?.run) throw new Refusal('没有正在进行的回答')
    turn.run.cancel()
  }),
  answers(conversations.stop, stopConversation),
  answers(taskAssistant.cancel, stopConversation),
]

function stopConversation(call: Call) {
  turnsOf(conversationNamed(call, 'chatId')).at(-1)?.run?.cancel()
}

async function ask(call: Call) {
  call.requireAccount()
  const question = call.text('text')
  const run = begin(call, (await summarisePage(question)) ?? chooseAnswer(question))
  const stream = new EventStream(call)
  follow(run, stream, ({ event, data }) => stream.send(event, data))
}

/** The new answer takes the place of the last one, which stays known as another version of it. */
async function askAgain(call: Call) {
  const turns = conversationNamed(call, 'chatId').topics.at(-1)?.turns ?? []
  const last = turns.at(-1)
  if (last?.reqId !== call.text('sid')) return ask(call)
  turns.pop()
  await ask(call)
  const turn = turns.at(-1)
  if (turn) turn.versions = [...last.versions, last.reqId]
}

/** In the older protocol. */
async function drawMindMap(call: Call) {
  call.requireAccount()
  const question = call.text('text')
  const run = begin(call, question === '生成脑图' ? await outlinePage(call.text('url')) : chooseAnswer(question))
  const stream = new EventStream(call)
  follow(run, stream, ({ event, data }) => {
    for (const frame of legacyFrames(event, data, run.ids.reqId)) stream.sendText(frame)
  })
}

/** Puts the question into its conversation and begins to answer it. */
function begin(call: Call, answer: AnswerStep[]): AnswerRun {
  const conversation = conversationNamed(call, 'chatId')
  const question = call.text('text')
  for (const earlier of turnsOf(conversation)) {
    earlier.run?.cancel()
    delete earlier.run
  }

  const turn = makeTurn(question, [], Date.now())
  turn.files = readFiles(call.text('fileList'))
  conversation.topics.at(-1)?.turns.push(turn)
  conversation.updatedAt = turn.askedAt
  if (conversation.name === NEW_NAME) conversation.name = question.slice(0, NAME_LENGTH) || NEW_NAME

  const ids = { reqId: turn.reqId, requestId: turn.requestId, conversationId: String(conversation.id) }
  turn.run = new AnswerRun(ids, answer, speedOf(question), (steps) => {
    turn.steps = steps
    turn.answeredAt = conversation.updatedAt = Date.now()
  })
  return turn.run
}

function reconnect(call: Call) {
  const turn = turnsOf(conversationNamed(call, 'chatId')).at(-1)
  const stream = new EventStream(call)
  if (!turn?.run || (turn.run.ended && Date.now() - turn.answeredAt > REPLAYABLE_MS)) return stream.end()

  let sequence = 0
  const send = (event: string, data: Record<string, unknown>) => stream.send(event, { ...data, sequence: sequence++ })
  const common = () => ({ ...turn.run?.ids, chatType: 'new_line', timestamp: new Date().toISOString() })
  send('recover', { ...common(), question: turn.question, fileList: turn.files })
  const heart = setInterval(() => send('heartbeat', common()), HEARTBEAT_MS)
  stream.onClose(() => clearInterval(heart))
  follow(turn.run, stream, ({ event, data }) => send(event, data))
}

/** Hands on everything that was sent so far and everything to come. */
function follow(run: AnswerRun, stream: EventStream, send: Parameters<AnswerRun['listen']>[0]) {
  for (const event of run.sent) send(event)
  if (run.ended) return stream.end()
  const stop = run.listen((event) => {
    send(event)
    if (run.ended) stream.end()
  })
  stream.onClose(stop)
}

function readFiles(json: string): StoredFile[] {
  try {
    const list: unknown = JSON.parse(json || '[]')
    return Array.isArray(list) ? (list as StoredFile[]) : []
  } catch {
    throw new Refusal('附件列表无法读取')
  }
}
