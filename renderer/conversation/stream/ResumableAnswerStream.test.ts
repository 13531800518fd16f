/*
 * Plays scripted connections to a `ResumableAnswerStream` under fake timers and checks what its
 * owner is told. The script holds one entry for each connection, in order: a status, or events
 * after which the connection ends unless it `staysOpen`. An end without `done` counts as a loss,
 * so the stream comes back for the next entry. A first connection tells bare events; a later one
 * tells them through `again`, with a `recover` frame and sequence numbers. Time moves only through
 * `settle`, so the tests can pin delays exactly.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ChatRecord } from '../records'
import { type Connection, scriptedStream } from './scriptedService'

type Events = NonNullable<Connection['events']>

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * Even 0 ms lets waiting promises run, so the scripted events get read.
 */
const settle = (ms = 0) => vi.advanceTimersByTimeAsync(ms)
const ids = { chatType: 'new_line', reqId: 'r', requestId: 'q', conversationId: '7' }
const say = (content: string) => ({ ...ids, message: { role: 'assistant', content } })
const begin: Events = [['session', ids]]
/**
 * Each part is appended: `texts('一二', '三四')` grows the answer to 一二, then to 一二三四.
 */
const texts = (...parts: string[]): Events => parts.map((part) => ['message', say(part)])
const end: Events = [['done', { ...ids, done: {} }]]
/** The same events as a reconnect tells them. */
const again = (events: Events, named: object = ids): Events =>
  [['recover', named] as const, ...events].map(([event, data], sequence) => [event, { ...data, sequence }])

// A 4xx other than 429 is final and ends the answer after one request. 429 and 503 use up three
// retries first, the last of them 3,500 ms after the start.
test.each([
  [404, 1, 'http_error', '请求失败 (404)'],
  [429, 4, 'transport_error', '网络连接异常，请稍后再试。'],
  [503, 4, 'transport_error', '网络连接异常，请稍后再试。'],
])('a service that answers %i is asked %i times', async (status, times, reason, answer) => {
  const { start, calls, onTerminal } = scriptedStream(Array.from({ length: 4 }, () => ({ status })))
  start()
  await settle(3_499)
  expect(onTerminal).toHaveBeenCalledTimes(times === 1 ? 1 : 0)
  await settle(1)
  expect(calls).toHaveLength(times)
  expect(onTerminal.mock.calls).toMatchObject([[{ answer, error: { reason } }]])
})

// The second connection tells only 一, less than the 一二三四 already shown, so the text must stay. The
// third passes it with 一二三四五, and only from there does the text grow again.
test('a broken answer is told again under the text that is shown, and ends whole', async () => {
  const { start, onState, onPhase, onTerminal } = scriptedStream([
    { events: [...begin, ...texts('一二', '三四')] },
    { events: again([...begin, ...texts('一')]) },
    { events: again([...begin, ...texts('一', '二三四五', '六'), ...end]) },
  ])
  start()
  await settle(1_500)
  const shown = onState.mock.calls.map(([{ answer, pendingAnswer }]) => answer || pendingAnswer)
  expect([...new Set(shown)]).toEqual(['', '一二', '一二三四', '一二三四五', '一二三四五六'])
  expect(onTerminal.mock.lastCall?.[0]).toMatchObject({ answer: '一二三四五六', processItems: [], error: null })
  // The first connection opens without `reconnecting`, the second goes the whole round, and the
  // third ends in `terminal` where the others detached.
  const once = ['reconnecting', 'streaming', 'detached']
  expect(onPhase.mock.calls.flat()).toEqual([
    'connecting',
    ...once.slice(1),
    ...once,
    'reconnecting',
    'streaming',
    'terminal',
  ])
})

// The replay brings less than is shown. It must neither shorten the answer nor count as progress,
// which would start the three tries over and put off the end.
test('what had arrived stays when the connection is lost for good', async () => {
  const { start, onTerminal } = scriptedStream([
    { events: [...begin, ...texts('一二三')] },
    { events: again([...begin, ...texts('一')]) },
  ])
  start()
  await settle(3_500)
  expect(onTerminal.mock.calls).toMatchObject([[{ answer: '一二三', error: { reason: 'transport_error' } }]])
})

test('only new text gives the next loss its three tries again', async () => {
  const loss = (...parts: string[]) => ({ events: again([...begin, ...texts(...parts)]) })
  const { start, calls } = scriptedStream([
    { events: begin },
    loss('一'),
    loss('一'),
    loss('一', '二'),
    loss('一'),
    loss('一'),
  ])
  start()
  await settle(60_000)
  // one try brought the first word, two the second, three nothing
  expect(calls).toHaveLength(1 + 1 + 2 + 3)
})

// The 502 leaves open whether the question arrived. Each reconnect then finds r/q, which the
// history already holds, so it is dropped before `onRecover` and costs a try.
test('a question that never arrived does not get the answer before it', async () => {
  const history: ChatRecord[] = [{ origin: 'resp', message: '旧', reqId: 'r', requestId: 'q' }]
  const old = { events: again([...begin, ...texts('旧'), ...end]) }
  const { start, onRecover, onTerminal } = scriptedStream([{ status: 502 }, old, old, old], { history })
  start()
  await settle(3_500)
  expect(onRecover).not.toHaveBeenCalled()
  expect(onTerminal.mock.calls).toMatchObject([[{ answer: '网络连接异常，请稍后再试。' }]])
})

test('a returning page finds its answer, with its question and its begin', async () => {
  // The page's clock is 55 minutes ahead of the service's times. The answer is 5 s old by the
  // service's own times, 09:00:00 to 09:00:05, so it began at 09:59:55 on this clock.
  vi.setSystemTime('2026-01-01T10:00:00Z')
  const question: ChatRecord = {
    origin: 'req',
    id: 'r',
    sameReqId: 'r',
    message: '问',
    chatId: 7,
    responseCreatedAt: '2026-01-01T09:00:00Z',
    chatFileList: [{ fileName: 'a.pdf' }],
  }
  const named = { ...ids, question: '问', timestamp: '2026-01-01T09:00:05Z' }
  const { stream, onRecover } = scriptedStream([{ events: again(begin, named), staysOpen: true }], {
    history: [question],
  })
  // Nothing was asked through this stream, so finding its turn in the history doesn't make it
  // another question's answer.
  stream.reconnect()
  await settle()
  expect(onRecover.mock.calls).toMatchObject([
    [{ question: '问', requestId: 'q', attachmentProps: { chatFileList: [{ fileName: 'a.pdf' }] } }],
  ])
  expect(stream.snapshot.liveStartedAtMs).toBe(Date.parse('2026-01-01T09:59:55Z'))
})

test('an answer goes on when the service refuses to stop it, and ends when it stays silent', async () => {
  const { stream, start, cancelled, onPhase } = scriptedStream([
    { events: [...begin, ...texts('一', '二')], staysOpen: true },
  ])
  start()
  await settle()
  // A refusal makes `stop` reject and brings the phase back to `streaming`. It also clears the
  // request under way, so the second `stop` sends one of its own.
  cancelled.mockReturnValueOnce(Response.json({ code: 5 }))
  await expect(stream.stop()).rejects.toThrow('停止失败，请重试')
  expect(onPhase).toHaveBeenLastCalledWith('streaming')

  // This request never settles, so `stop` can't be awaited here; the limit of 1,000 ms ends the
  // answer.
  cancelled.mockReturnValueOnce(new Promise<never>(() => {}) as never)
  void stream.stop()
  await settle(1_000)
  expect(stream.snapshot).toMatchObject({ answer: '一二', done: true, cancelled: true })
  expect(onPhase).toHaveBeenLastCalledWith('terminal')
})

test('an answer without a name ends at once when it is stopped; the service hears of it later', async () => {
  const { stream, start, calls, onState, onTerminal } = scriptedStream([{ events: begin, staysOpen: true }])
  start()
  // Called before any event was read, so there is no `requestId` to cancel with yet.
  await stream.stop()
  expect(onTerminal.mock.calls).toMatchObject([[{ done: true, cancelled: true }]])
  // The connection must outlive this: only its `session` event brings the `requestId` that the
  // cancel request needs.
  stream.dispose() // its owner asks the next question
  await settle()
  expect(calls).toEqual(['chat', 'cancel'])
  expect(onState).toHaveBeenCalledOnce()
})

test('an answer of the older protocol goes to its owner, with a stop that was waiting', async () => {
  const pieces: Events = [
    ['ping', {}],
    ['message', { text: 'a' }],
    ['message', { text: 'b' }],
  ]
  // The ping settles nothing; the first message with data makes the answer a legacy one. Its end
  // then leads to no reconnect, even after 10 s.
  const read = scriptedStream([{ events: pieces }])
  read.start()
  await settle(10_000)
  expect([read.onLegacyFrame.mock.calls.length, read.onState.mock.calls.length]).toEqual([2, 0])
  expect(read.calls).toEqual(['chat'])

  // The stop comes before the protocol is known. The first message reveals it, the owner gets
  // `onLegacyStop` once, and the pieces themselves are dropped.
  const stopped = scriptedStream([{ events: pieces }])
  stopped.start()
  await stopped.stream.stop()
  await settle(10_000)
  expect([stopped.onLegacyFrame.mock.calls.length, stopped.onLegacyStop.mock.calls.length]).toEqual([0, 1])
})

// Silence reconnects directly, without using the three tries. Each connection is given up 20 s
// after its last event, at 20, 40, 60, 80 and 100 s, so the sixth call falls within the 109 s.
test('a connection that falls silent is left for another, as often as it takes', async () => {
  const silent = { events: again([...begin, ...texts('一')]), staysOpen: true }
  const { start, calls, onTerminal } = scriptedStream([
    { events: [...begin, ...texts('一')], staysOpen: true },
    ...Array.from({ length: 4 }, () => silent),
    { events: again([...begin, ...texts('一', '二'), ...end]) },
  ])
  start()
  await settle(19_000)
  expect(calls).toHaveLength(1)
  await settle(90_000)
  expect(calls).toHaveLength(6)
  expect(onTerminal.mock.calls).toMatchObject([[{ answer: '一二', error: null }]])
})

test('lost events are asked for again, and those of another question change nothing', async () => {
  const other = { ...say('别的'), reqId: 'x', requestId: 'y' }
  // Sequences run from 0 for `recover` to 5 for `done`. Removing index 3 takes out 二, so 4 follows
  // 2. Without the check for gaps the answer would end as 一三.
  const whole = again([...begin, ...texts('一', '二', '三'), ...end])
  const { start, onTerminal } = scriptedStream([
    { events: [...begin, ['message', other], ...texts('一')] },
    { events: whole.toSpliced(3, 1) },
    { events: whole },
  ])
  start()
  await settle(2_000)
  expect(onTerminal.mock.calls).toMatchObject([[{ answer: '一二三', error: null }]])
})

test('a stream that was given up says nothing more', async () => {
  const { stream, start, calls, onState, onPhase } = scriptedStream([{ events: begin }, { events: again(begin) }])
  start()
  await settle()
  // Takes the numbers at once, because the mocks' call lists keep growing.
  const told = () => [onState.mock.calls.length, onPhase.mock.calls.length, calls.length]
  const before = told()
  // A retry is already waiting at this point; disposing must cancel it, or the second entry would
  // be fetched.
  stream.dispose()
  await settle(10_000)
  expect(told()).toEqual(before)
})
