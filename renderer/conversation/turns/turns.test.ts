/*
 * Tests how a question finds its protocol and fills its form, how live and stored turns are merged
 * and split, and what is reported. The stream states come from frames sent through the real
 * `dispatchNewLineFrame`, so the turn tests depend on that code as well. The statistics module is
 * replaced by mocks, whose calls are cleared before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { ChatQuestionRecord, ChatRecord, NewLineTurn } from '../records'
import {
  createNewLineStreamState,
  dispatchNewLineFrame,
  failNewLineTransport,
  type NewLineStreamState,
} from '../stream'
import { applyRouteToForm, resolveConversationRoute } from './route'
import { buildConversationTurns, splitTurn } from './conversationTurns'
import { createGeneralChatTelemetry } from './telemetry'

/**
 * `vi.mock` is moved above the imports, so its factory needs values that exist that early;
 * `vi.hoisted` provides them.
 */
const statistics = vi.hoisted(() => ({ trackDesktopEvent: vi.fn(), rememberDesktopResponseHandle: vi.fn() }))
vi.mock('../../shell/statistics', () => statistics)
beforeEach(() => void vi.clearAllMocks())

const answered = (fields: object) => ({ origin: 'resp', message: '', ...fields }) as ChatRecord

// The case of this page's turn carries `sid` and `newLineData` together, which pins the order of
// the two checks. In the last case the only record belongs to topic 7 while 9 is the newest, so it
// is filtered out and the topic counts as a first chat.
test.each<[string, Parameters<typeof resolveConversationRoute>[0], object]>([
  ['a conversation made for this question', { chatId: '', newChatId: 8 }, { chatKey: '8', isFirstChat: true }],
  ['an empty one', { chatId: 7, tree: { chatId: 7, historyList: [] } }, { chatKey: '7', isFirstChat: true }],
  [
    'one with older answers',
    { chatId: 7, tree: { chatId: 7, historyList: [answered({ sid: 's' })] } },
    { chatKey: '7', isFirstChat: false, conversationRoute: 'legacy' },
  ],
  [
    'one with a turn of this page',
    { chatId: 7, newLineHistory: [answered({ sid: 's', newLineData: {} })] },
    { chatKey: '7', isFirstChat: false, conversationRoute: 'v2' },
  ],
  [
    'a new topic after older answers',
    { chatId: 7, tree: { chatId: 9, historyList: [] }, legacyHistory: [answered({ sid: 's', treeId: 7 })] },
    { chatKey: '9', isFirstChat: true },
  ],
])('the way of %s', (_what, conversation, expected) => expect(resolveConversationRoute(conversation)).toEqual(expected))

test('the form carries what its way needs', () => {
  const form = new FormData()
  form.set('fileUrl', 'u')
  const files = [{ fileName: 'a', fileUrl: 'u' }]
  // The form is used again below, so the second call also has to clear the `firstChat` and
  // `fileUrl` that this one leaves.
  applyRouteToForm(form, 'legacy', { chatKey: '7', isFirstChat: true }, files)
  expect([...form]).toEqual([
    ['fileUrl', 'u'],
    ['firstChat', 'true'],
  ])
  applyRouteToForm(form, 'v2', { chatKey: '7', isFirstChat: false }, files)
  expect([...form]).toEqual([['fileList', JSON.stringify(files)]])
})

/**
 * Spread into every frame. The request id `r` is also the key under which a stored turn is kept
 * below, so that the live one finds its place.
 */
const ids = { chatType: 'new_line', reqId: 'r', requestId: 'q', conversationId: '7' }
/**
 * Feeds the state after one frame into the next; the data of a step comes after the ids and may
 * override them.
 */
const stream = (...steps: [event: string, data: object][]): NewLineStreamState =>
  steps.reduce(
    (state, [event, data]) => dispatchNewLineFrame(state, { event, data: JSON.stringify({ ...ids, ...data }) }).state,
    createNewLineStreamState(),
  )
const say = (content: string): [string, object] => ['message', { message: { role: 'assistant', content } }]
/**
 * Has no request id, so without a stream the live turn gets the key `live`. It names no files
 * either, unlike the request in `finished`.
 */
const asked: ChatQuestionRecord = { origin: 'req', message: '问', chatId: 7 }
const finished = (key: string, fields: Partial<NewLineTurn> = {}): NewLineTurn => ({
  key,
  chatId: '7',
  request: { ...asked, artifacts: [{ name: 'a.pdf' }] },
  response: null,
  processItems: [],
  tools: [],
  reasoning: '',
  answer: '',
  donePayload: null,
  error: null,
  streaming: false,
  cancelled: false,
  ...fields,
})

test('a live answer stands in the place of its stored turn, and grows out of what that had', () => {
  const historyTurns = [finished('a'), finished('r', { answer: '一二' })]
  const show = (...parts: string[]) => {
    const liveStream = stream(['session', {}], ...parts.map(say))
    const turns = buildConversationTurns({ historyTurns, liveRequest: asked, liveStream })
    // `toBe` checks identity: the list is copied, but a turn that doesn't change must remain the
    // same object.
    expect(turns[0]).toBe(historyTurns[0])
    // The file can only come from the stored request, as `asked` has none.
    expect(turns[1]).toMatchObject({ streaming: true, request: { artifacts: [{ name: 'a.pdf' }] } })
    return turns.map((turn) => splitTurn(turn).answer)
  }
  // With nothing or only 一 replayed, the stored 一二 is further along and stays. At 一二三 the replay
  // has overtaken it and is shown instead.
  expect(show()).toEqual(['', '一二'])
  expect(show('一')).toEqual(['', '一二'])
  expect(show('一', '二三')).toEqual(['', '一二三'])

  // A broken connection must not shorten the answer: the stream got as far as 一, so the stored 一二
  // is kept although the turn no longer streams.
  const liveStream = failNewLineTransport(stream(['session', {}], say('一')))
  expect(buildConversationTurns({ historyTurns, liveRequest: asked, liveStream })[1]?.answer).toBe('一二')
})

test('a question is shown before its answer begins, but not under the older protocol', () => {
  const historyTurns = [finished('a')]
  const count = (liveStream?: NewLineStreamState) =>
    buildConversationTurns({ historyTurns, liveRequest: asked, liveStream }).length
  // Without a stream the question is appended to the one stored turn, which makes 2. In legacy
  // mode the history is returned as it is, which makes 1.
  expect([count(), count({ ...createNewLineStreamState(), mode: 'legacy' })]).toEqual([2, 1])
  const recovering = (turn: NewLineTurn) =>
    buildConversationTurns({ historyTurns: [turn], recoveryPending: true }).map((shown) => shown.recovering)
  // A cancelled last turn isn't marked, even while a running answer is being looked for.
  expect([recovering(finished('a')), recovering(finished('a', { cancelled: true }))]).toEqual([[true], [undefined]])
})

test('text before a tool step belongs to the way, text after it to the answer', () => {
  const live = (...steps: [string, object][]) => {
    const [turn] = buildConversationTurns({ liveRequest: asked, liveStream: stream(['session', {}], ...steps) })
    const { answer, processItems } = splitTurn(turn!)
    return [answer, ...processItems.map(({ type }) => type)]
  }
  const tool: [string, object] = ['tool', { id: 't' }]
  // A status is no tool step, so the texts on both sides of it join into the answer and only the
  // status remains on the way.
  expect(live(say('一'), ['status', { text: 's' }], say('二'))).toEqual(['一二', 'status'])
  // Nothing follows the tool, so the answer is empty and 一 stays among the process items.
  expect(live(say('一'), tool)).toEqual(['', 'message', 'tool'])
  expect(live(say('一'), tool, say('二'))).toEqual(['二', 'message', 'tool'])
  // After an error the text received so far is the whole answer; the message of the service
  // doesn't take its place.
  expect(live(say('一半'), ['error', { message: '服务繁忙' }])).toEqual(['一半'])
})

test('one question is reported once, and nothing after its end', () => {
  const telemetry = createGeneralChatTelemetry('v2', 'h')
  telemetry.accepted()
  telemetry.accepted()
  telemetry.actual('legacy')
  // Comes too late to replace `legacy`, which the error event then names as its route.
  telemetry.actual('v2')
  // Ends the question, so the success and the stop request below must leave no trace.
  telemetry.error('odd')
  telemetry.success({ chatId: 7, sid: 's' })
  telemetry.stopRequested()
  expect(statistics.trackDesktopEvent.mock.calls).toEqual([
    ['GENERAL_CHAT_SEND_ACCEPTED', {}, 'h'],
    ['GENERAL_CHAT_ROUTE_RESULT', { assigned_route: 'v2', actual_route: 'legacy', result: 'fallback' }, 'h'],
    ['GENERAL_CHAT_RESPONSE_ERROR', { route_version: 'legacy', error_type: 'response_error' }, 'h'],
  ])
  // The handle is remembered inside the success report, so a refused success must not reach it.
  expect(statistics.rememberDesktopResponseHandle).not.toHaveBeenCalled()
})
