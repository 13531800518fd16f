/*
 * Answers the calls of work mode. A start goes through chooseTask and prepareFiles to beginAnswer,
 * which cuts the steps with cutTask, and sendTask then passes the events of the run on as numbered
 * frames. Reconnecting uses sendTask as well, on a run that has not ended. History and catalogue
 * are plain reads, while the two file calls go through flagged, which wraps results and refusals
 * in an envelope.
 */
import { randomUUID } from 'node:crypto'
import {
  type SkillSelection,
  type TaskAttachment,
  taskAssistant,
  type TaskEnvelope,
  taskFiles,
} from '../../shared/service/taskAssistant'
import type { AnswerRun } from '../answers/AnswerRun'
import { beginAnswer, follow } from '../answers/begin'
import { streams } from '../answers/streams'
import { conversationNamed } from '../conversations/routes'
import { type Turn, turnsOf } from '../conversations/store'
import { findObject } from '../files/objects'
import { signedAddress } from '../files/storage'
import { extensionOf } from '../files/types'
import type { Call } from '../http/Call'
import { EventStream } from '../http/EventStream'
import { Refusal } from '../http/refusal'
import { answers, type Route } from '../http/routes'
import { send } from '../http/send'
import { capabilities, categories } from './catalogue'
import { chooseTask } from './choose'
import { taskHistory } from './history'
import { cutTask, type TaskFrame } from './pieces'
import { prepareFiles } from './prepareFiles'

const PING_MS = 5_000

export const taskRoutes: Route[] = [
  { ...taskAssistant.start, answer: streams(start) },
  {
    ...taskAssistant.reconnect,
    answer: streams((call) => {
      const turn = turnsOf(conversationNamed(call, 'chatId')).at(-1)
      // The last turn alone can be taken up again. If it is over, or there is none, the stream is
      // opened and ended at once without an event.
      if (turn?.run && !turn.run.ended) sendTask(call, turn, turn.run)
      else new EventStream(call).end()
    }),
  },
  answers(taskAssistant.messages, (call) => taskHistory(conversationNamed(call, 'chatId'))),
  answers(taskAssistant.capabilities, (call) => capabilities(call.origin)),
  answers(taskAssistant.categories, (call) => categories(call.origin)),
  flagged(taskFiles.uploadAddress, (call) => {
    conversationNamed(call, 'chatId')
    // The name of the file stays out of the key, so two uploads with the same name get different
    // keys. If no word character is left of the extension, the key ends in .bin.
    const storageKey = `task-${randomUUID()}.${extensionOf(call.text('filename')).replace(/\W/g, '') || 'bin'}`
    return { uploadUrl: signedAddress(call.origin, storageKey, 'write'), storageKey }
  }),
  flagged(taskFiles.presign, (call) => {
    conversationNamed(call, 'chatId')
    // Unknown keys drop out without an error, so the list of addresses may be shorter than the
    // list asked for. Callers have to match by storageKey, not by position.
    const known = call.all('storageKeys').map(String).filter(findObject)
    const urls = known.map((storageKey) => {
      const previewUrl = signedAddress(call.origin, storageKey)
      // Joined with &, which counts on the signed address having a query already.
      return { storageKey, previewUrl, downloadUrl: `${previewUrl}&download=${encodeURIComponent(storageKey)}` }
    })
    return { urls }
  }),
]

/** These calls have an envelope of their own. */
function flagged({ method, path }: { method: string; path: string }, answer: (call: Call) => unknown): Route {
  // The answer has to be synchronous: a promise would be written as an empty object, and its
  // refusal would come too late for the catch.
  const reply = (call: Call): TaskEnvelope => {
    try {
      call.requireAccount()
      return { flag: true, code: 0, desc: '', data: answer(call) }
    } catch (error) {
      // A refusal becomes part of the envelope; other errors are faults and go on to the caller.
      if (!(error instanceof Refusal)) throw error
      return { flag: false, code: error.code, desc: error.message }
    }
  }
  return { method, path, answer: (call) => send(call, 'application/json', JSON.stringify(reply(call))) }
}

async function start(call: Call) {
  call.requireAccount()
  const conversation = conversationNamed(call, 'chatId')
  const question = call.text('text')
  const about = {
    question,
    attachments: call.all('attachments') as TaskAttachment[],
    skills: call.all('skillSelections') as SkillSelection[],
  }
  // Awaited before the run begins: the records must be in the steps when they are cut, and if a
  // file can't be made, beginAnswer isn't reached.
  const steps = await prepareFiles(chooseTask(about), call.origin)
  const run = beginAnswer(conversation, about, steps, { cut: cutTask })
  // No await stands between beginAnswer and this line, so no other call can add a turn in between.
  const turn = turnsOf(conversation).at(-1)
  if (turn) sendTask(call, turn, run)
}

function sendTask(call: Call, turn: Turn, run: AnswerRun) {
  const stream = new EventStream(call)
  // Counts from 1 for each connection, not for each run.
  let seq = 0
  follow(run, stream, ({ event, data }) => {
    const frame = frameOf(turn, event, data)
    // Events without a frame, such as the silent ones, are dropped before seq is raised, so the
    // numbers have no gaps.
    if (!frame) return
    const about = { session_id: run.ids.requestId, seq: ++seq, timestamp: Date.parse(String(data.timestamp)) }
    // Stage fields of the frame are kept; session, number and time are spread last and win over
    // fields of the same name.
    const metadata = { ...(frame.data.metadata as object | undefined), ...about }
    stream.sendText(JSON.stringify({ ...frame, data: { ...frame.data, metadata } }), `${run.ids.requestId}-${seq}`)
  })
  // Pings take no number. The timer has to be cleared on close, or it would go on running for a
  // stream that is gone.
  const heart = setInterval(
    () => stream.sendText(JSON.stringify({ type: 'ping', data: { timestamp: Date.now() } })),
    PING_MS,
  )
  stream.onClose(() => clearInterval(heart))
}

/**
 * A task event is unpacked from the type and data that cutTask wrapped. The session event becomes
 * the user's message, under the same id that the history gives it. A cancelled run ends with a
 * done that tells the elapsed time but no files or tokens.
 */
function frameOf(turn: Turn, event: string, data: Record<string, unknown>): TaskFrame | undefined {
  if (event === 'task') return { type: String(data.type), data: data.data as TaskFrame['data'] }
  if (event === 'cancelled') return { type: 'done', data: { elapsedMs: turn.answeredAt - turn.askedAt } }
  if (event !== 'session') return undefined
  const { reqId, question, attachments, skills } = turn
  return {
    type: 'message',
    data: { role: 'user', id: `${reqId}-question`, chatId: reqId, content: question, attachments, skills },
  }
}
