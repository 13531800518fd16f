/*
 * Cuts real connections to a locally started service and checks that the reader still gets the
 * whole answer. `beforeAll` first asks undisturbed, keeps that answer as `whole` and measures the
 * raw stream to find places to cut. Each case then sets its faults, asks the same question in a
 * new conversation and compares. This relies on the service giving the same question the same
 * answer.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { answerStreams } from '../../../shared/service/answerStreams'
import type { DialogTreeItem } from '../../../shared/service/conversations'
import type { Fault } from '../../../service/control/faults'
import { type LocalService, startLocalService } from '../../../tests/localService'
import { flattenNewLineTurns, normalizeNewHistoryLists } from '../history'
import { buildConversationTurns, splitTurn } from '../turns'
import { ResumableAnswerStream } from './ResumableAnswerStream'
import type { NewLineStreamState } from './types'

const QUESTION = '讲讲贝叶斯公式'
const ASK = answerStreams.ask.path
let service: LocalService
let headers: Record<string, string>
let whole: string
/** A position among the bytes of the stream. */
let insideCharacter: number
let events: number

/**
 * Needs `headers`, so `beforeAll` has to sign in before it starts a conversation.
 */
const post = async <T>(path: string, body: object): Promise<T> => {
  const init = {
    method: 'POST',
    headers: { ...headers, 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
  }
  return ((await (await fetch(`${service.origin}/${path}`, init)).json()) as { data: T }).data
}
const startConversation = async () =>
  String((await post<{ id: number }>('zidezeze-laptop/u/chat-list/v1/create-chat-list', {})).id)

async function readHistory(chatId: string) {
  const response = await fetch(`${service.origin}/zidezeze/u/chat_history/all/${chatId}`, { headers })
  const trees = normalizeNewHistoryLists(((await response.json()) as { data: DialogTreeItem[] }).data)
  return trees.flatMap(({ normalizedNewHistoryTurns = [] }) => normalizedNewHistoryTurns)
}

function questionForm(chatId: string): FormData {
  const form = new FormData()
  form.append('chatId', chatId)
  form.append('text', QUESTION)
  form.append('options', JSON.stringify({ chatOption: { routeVersion: 'v2' } }))
  return form
}

/** Asks and resolves the final state; `shown` gets the answer as a reader sees it grow. */
async function ask(chatId: string, shown: string[] = []): Promise<NewLineStreamState> {
  // Read before asking, so it holds only earlier turns. The stream uses it to tell an old answer
  // from the one to this question.
  const history = flattenNewLineTurns(await readHistory(chatId))
  // `onTerminal` also reports failures, so this resolves with an `error` in the state and doesn't
  // reject. If the stream never ends, the promise stays open.
  return new Promise((resolve) => {
    const stream = new ResumableAnswerStream({
      chatId,
      headers,
      history,
      baseUrl: service.origin,
      current: () => true,
      onPhase: () => {},
      onLegacyFrame: ({ event }) => expect.unreachable(event),
      onState(liveStream) {
        // Takes the text through the functions that build the conversation's turns, so their
        // handling of half an answer is tested too.
        const [turn] = buildConversationTurns({ liveRequest: { origin: 'req', message: QUESTION }, liveStream })
        shown.push(turn ? splitTurn(turn).answer : '')
      },
      onTerminal: resolve,
    })
    stream.start(ASK, questionForm(chatId))
  })
}

beforeAll(async () => {
  service = await startLocalService()
  await service.control.setSpeed(500)
  const session = await service.control.signIn('13912345678')
  headers = { cookie: `ssoSessionId=${session.ssoSessionId};account_id=${session.account_id}` }
  const chatId = await startConversation()
  whole = (await ask(chatId)).answer
  const stream = await fetch(`${service.origin}/${ASK}`, { method: 'POST', headers, body: questionForm(chatId) })
  const bytes = Buffer.from(await stream.arrayBuffer())
  // Bytes from 0x80 to 0xBF continue a UTF-8 character. If a character takes bytes 10 to 12, a cut
  // after 11 bytes sends only its first byte.
  const isInside = (byte: number) => byte >= 0x80 && byte < 0xc0
  insideCharacter = bytes.findIndex((byte, position) => position > bytes.length / 2 && isInside(byte))
  // A blank line ends each event, so the last piece of the split is empty and isn't counted.
  events = bytes.toString().split('\n\n').length - 1
})
// A fault that a case didn't use up would otherwise hit the next one.
beforeEach(() => service.control.clearFaults())
afterAll(() => service.stop())

// The cuts are functions because the table is built before `beforeAll` has set `insideCharacter`
// and `events`.
test.each<[string, () => Partial<Fault>, Partial<Fault>?]>([
  ['before it began', () => ({ cutAfterFrames: 0 })],
  ['between two events, as if it were finished', () => ({ cutAfterFrames: 60, endCleanly: true })],
  ['in a character', () => ({ cutAfterBytes: insideCharacter })],
  ['in the next character', () => ({ cutAfterBytes: insideCharacter + 4 })],
  ['after the last word', () => ({ cutAfterFrames: events - 1 })],
  ['and again while it is replayed', () => ({ cutAfterFrames: 60 }), { cutAfterFrames: 30 }],
])('an answer cut %s ends whole', async (_where, cut, nextCut) => {
  // Only the first request for the question is cut. The reconnect uses another path, which needs
  // its own fault.
  await service.control.fail({ path: ASK, times: 1, ...cut() })
  if (nextCut) await service.control.fail({ path: answerStreams.reconnect.path, times: 1, ...nextCut })
  const chatId = await startConversation()
  const shown: string[] = []
  const { answer, error, reasoning } = await ask(chatId, shown)

  // An empty reference answer would make the comparisons below worthless.
  expect(whole).toContain('$')
  expect({ answer, error }).toEqual({ answer: whole, error: null })
  // Each text has to begin with the one before it, so a replay may not shorten or rewrite what the
  // reader has seen.
  expect(shown.every((text, position) => text.startsWith(shown[position - 1] ?? ''))).toBe(true)
  // The list must have exactly one turn, which shows that reconnecting didn't ask the question a
  // second time.
  expect(await readHistory(chatId)).toMatchObject([{ answer: whole, reasoning, request: { message: QUESTION } }])
})
