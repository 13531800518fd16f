/*
 * Answers questions as event streams and lets a running answer be picked up again or stopped. A
 * question is turned into a run by beginAnswer, and follow passes the events of that run to the
 * caller's EventStream. The run is also reachable from its turn in the conversation, which is how
 * reconnecting and cancelling find it without the connection that started it. Questions that
 * isOlderQuestion recognises go to askOlder instead.
 */
import { answerStreams } from '../../shared/service/answerStreams'
import { conversations } from '../../shared/service/conversations'
import type { StoredFile } from '../../shared/service/files'
import { taskAssistant } from '../../shared/service/taskAssistant'
import { conversationNamed, listOf } from '../conversations/routes'
import { turnsOf, type Turn } from '../conversations/store'
import type { Call } from '../http/Call'
import { EventStream } from '../http/EventStream'
import { Refusal } from '../http/refusal'
import { answers, type Route } from '../http/routes'
import { summarisePage } from './aboutPages'
import { beginAnswer, follow } from './begin'
import { chooseFor } from './chooseFor'
import { askOlder, isOlderQuestion, olderStreamRoutes } from './olderStreams'
import { streams } from './streams'

/** A connection may be lost on the last word: an answer can be had again for a while after its end. */
const REPLAYABLE_MS = 60_000
const HEARTBEAT_MS = 5_000

export const streamRoutes: Route[] = [
  { ...answerStreams.ask, answer: streams((call) => (isOlderQuestion(call) ? askOlder(call) : ask(call))) },
  { ...answerStreams.askAgain, answer: streams((call) => (isOlderQuestion(call) ? askOlder(call) : askAgain(call))) },
  { ...answerStreams.reconnect, answer: streams(reconnect) },
  ...olderStreamRoutes,
  answers(answerStreams.cancel, (call) => {
    // The request names an answer but no chat, so the turns of all the caller's conversations are
    // searched.
    const turns = listOf(call).flatMap(turnsOf)
    const turn = turns.find(({ requestId }) => requestId === call.text('requestId'))
    if (!turn?.run) throw new Refusal('没有正在进行的回答')
    turn.run.cancel()
  }),
  answers(conversations.stop, stopConversation),
  answers(taskAssistant.cancel, stopConversation),
]

/**
 * Stops the last turn of the chat. Unlike the cancel route above, it stays silent when there is no
 * turn or no run.
 */
function stopConversation(call: Call) {
  turnsOf(conversationNamed(call, 'chatId')).at(-1)?.run?.cancel()
}

/**
 * Account, question and files are read before the EventStream is made, so a Refusal from them
 * reaches the wrapper while no stream exists yet.
 */
async function ask(call: Call, instead?: Turn) {
  call.requireAccount()
  const question = call.text('text')
  const conversation = conversationNamed(call, 'chatId')
  const about = {
    question,
    files: readFiles(call.text('fileList')),
    ...(instead && { questionId: instead.questionId }),
  }
  // The page summary is awaited before beginAnswer is called, so the run starts after that
  // attempt. Where it yields nothing, chooseFor picks the answer.
  const run = beginAnswer(
    conversation,
    about,
    (await summarisePage(question)) ?? chooseFor(conversation, question, about.files),
    {
      instead,
    },
  )
  const stream = new EventStream(call)
  follow(run, stream, ({ event, data }) => stream.send(event, data))
}

/** The new answer takes the place of the last one, which stays known as another version of it. */
function askAgain(call: Call) {
  // Only the very last turn can be replaced. With any other sid the text is asked as a new
  // question at the end.
  const last = conversationNamed(call, 'chatId').topics.at(-1)?.turns.at(-1)
  return ask(call, last?.reqId === call.text('sid') ? last : undefined)
}

function reconnect(call: Call) {
  const turn = turnsOf(conversationNamed(call, 'chatId')).at(-1)
  const stream = new EventStream(call)
  // A running answer is never over. One that ended 59 seconds ago is told again, one that ended 61
  // seconds ago is not.
  const isOver = turn?.run?.ended && Date.now() - turn.answeredAt > REPLAYABLE_MS
  if (!turn?.run || turn.isOlder || isOver) return stream.end()

  // Numbers start at 0 for each connection, and heartbeats share them with the answer: recover is
  // 0, whatever follows is 1.
  let sequence = 0
  const send = (event: string, data: Record<string, unknown>) => stream.send(event, { ...data, sequence: sequence++ })
  // A function, so that each event gets its own timestamp.
  const common = () => ({ ...turn.run?.ids, chatType: 'new_line', timestamp: new Date().toISOString() })
  send('recover', { ...common(), question: turn.question, fileList: turn.files })
  const heart = setInterval(() => send('heartbeat', common()), HEARTBEAT_MS)
  // Without this the timer would go on sending after the connection has closed.
  stream.onClose(() => clearInterval(heart))
  follow(turn.run, stream, ({ event, data }) => send(event, data))
}

/**
 * Empty text and JSON that is no list both mean no files; only text that can't be parsed is
 * refused.
 */
function readFiles(json: string): StoredFile[] {
  try {
    const list: unknown = JSON.parse(json || '[]')
    return Array.isArray(list) ? (list as StoredFile[]) : []
  } catch {
    throw new Refusal('附件列表无法读取')
  }
}
