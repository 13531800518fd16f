/*
 * Starts one local service and tests it over HTTP, as a page would use it. Before each test the
 * service is reset, set to a high speed and signed in to, and the cookie of that sign-in goes with
 * every `call`. `receive` reads a streamed answer to its end or its break and gathers events and
 * text. The tests steer the service through `control`, planning a fault or another speed before
 * they ask. They share the service and the cookie, so they have to run one after another.
 */
import { get } from 'node:http'
import { setTimeout as wait } from 'node:timers/promises'
import { createParser } from 'eventsource-parser'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import type { DialogTreeItem } from '../shared/service/conversations'
import type { ApiEnvelope } from '../shared/service/envelope'
import { type LocalService, startLocalService } from '../tests/localService'
import type { Fault } from './control/faults'

/** Asks for an answer of the newer protocol. */
const NEWER = { options: JSON.stringify({ chatOption: { routeVersion: 'v2' } }) }
const ASK = 'zidezeze-chat/u/chat_message/chat'
const RECONNECT = 'zidezeze-chat/u/chat_message/reconnect'
let origin: string
let control: LocalService['control']
let stop: LocalService['stop']
/**
 * Read anew by each `call`, so a test signs out by emptying it.
 */
let cookie = ''

beforeAll(async () => void ({ origin, control, stop } = await startLocalService()))

beforeEach(async () => {
  await control.reset()
  await control.setSpeed(500)
  const session = await control.signIn('13912345678')
  cookie = `ssoSessionId=${session.ssoSessionId};account_id=${session.account_id}`
})

afterAll(() => stop())

/**
 * A body makes it a POST. A form goes without a content type of our own, because fetch has to add
 * the boundary between the fields to it.
 */
const call = (path: string, body?: FormData | object) =>
  fetch(`${origin}/${path}`, {
    method: body ? 'POST' : 'GET',
    headers: { cookie, ...(body && !(body instanceof FormData) && { 'Content-Type': 'application/json' }) },
    ...(body && { body: body instanceof FormData ? body : JSON.stringify(body) }),
  })

/**
 * Doesn't look at the envelope's code: a refused call isn't thrown here but shows in the data.
 */
async function dataOf<T>(path: string, body?: object): Promise<T> {
  return ((await (await call(path, body)).json()) as ApiEnvelope<T>).data as T
}

interface Received {
  events: { event: string; data: Record<string, unknown> }[]
  /** The answer's text as a reader would have it. */
  text: string
  /**
   * True when the connection broke or an event couldn't be read; what came before is kept.
   */
  broken: boolean
}

/**
 * `onEvent` is given the same object that is returned, already holding the new event, so a test
 * can act in the middle of an answer. Fields passed in win over those of `NEWER`.
 */
async function receive(
  path: string,
  fields: Record<string, string>,
  onEvent?: (received: Received) => void,
): Promise<Received> {
  const form = new FormData()
  for (const [name, value] of Object.entries({ ...NEWER, ...fields })) form.append(name, value)
  const received: Received = { events: [], text: '', broken: false }
  const parser = createParser({
    onEvent: ({ event = '', data }) => {
      const record = JSON.parse(data) as Record<string, unknown>
      received.events.push({ event, data: record })
      if (event === 'message') received.text += (record.message as { content: string }).content
      onEvent?.(received)
    },
  })
  try {
    const { body } = await call(path, form)
    const decoder = new TextDecoder()
    // A chunk may end inside a character of several bytes; with `stream` the decoder holds those
    // bytes back for the next chunk.
    for await (const chunk of body ?? []) parser.feed(decoder.decode(chunk, { stream: true }))
  } catch {
    received.broken = true
  }
  return received
}

/**
 * Uses `node:http` because the Fetch standard doesn't let a caller set the Origin and Host
 * headers.
 */
const statusOf = (path: string, headers: Record<string, string>) =>
  new Promise<[number | undefined, string | undefined]>((resolve) => {
    get(`${origin}/${path}`, { headers }, (answer) => {
      // The body isn't needed but has to be drained, or the connection stays occupied.
      answer.resume()
      resolve([answer.statusCode, answer.headers['access-control-allow-origin']])
    })
  })

test('sites learn nothing from it and control nothing, whatever name they give its address', async () => {
  // A sandboxed frame sends the word "null" as its origin.
  const [site, sandboxed] = [{ origin: 'https://site.test' }, { origin: 'null' }]
  expect(await statusOf('control/requests', {})).toEqual([200, undefined])
  expect(await statusOf('control/requests', sandboxed)).toEqual([403, undefined])
  expect(await statusOf('control/requests', { host: 'site.test' })).toEqual([403, undefined])
  // The request is answered, but without the header that would let a browser show the answer to
  // the site.
  expect(await statusOf('zidezeze/userInfo', sandboxed)).toEqual([200, undefined])
  // an object store is read by whoever knows the address
  expect(await statusOf('storage/none.png', site)).toEqual([404, 'https://site.test'])
})

const startConversation = async () =>
  String((await dataOf<{ id: number }>('zidezeze-laptop/u/chat-list/v1/create-chat-list', {})).id)

test('fails once as asked, records what came and answers as usual again', async () => {
  await control.fail({ path: 'zidezeze/userInfo', times: 1, code: 10003, desc: '获取信息失败' })
  const codes = []
  for (const _ of [1, 2]) codes.push(((await (await call('zidezeze/userInfo')).json()) as ApiEnvelope).code)
  // Without a cookie the third call is refused with 80000, which shows that the fault is used up
  // and the usual checks are back.
  cookie = ''
  codes.push(((await (await call('zidezeze/userInfo')).json()) as ApiEnvelope).code)
  expect(codes).toEqual([10003, 0, 80000])
  // The call that the fault struck is among the three.
  expect(await control.requests('zidezeze/userInfo')).toHaveLength(3)
})

// The cut is worked out from the number of events in a whole answer. Of 60 events the last case
// lets 59 through: all of the text, but not the closing `done`.
test.each<[string, (events: number) => Partial<Fault>]>([
  ['before the first event', () => ({ cutAfterFrames: 0 })],
  ['between two events', () => ({ cutAfterFrames: 40 })],
  ['in the middle of a character', () => ({ cutAfterBytes: 12_345 })],
  ['after the last word', (events) => ({ cutAfterFrames: events - 1 })],
])('an answer cut %s comes back whole and stays in the history', async (_where, cut) => {
  const chatId = await startConversation()
  // Asked once without a fault, to have the full text and the number of events to compare with.
  const whole = await receive(ASK, { chatId, text: '讲讲贝叶斯公式' })
  expect(whole.events.at(-1)?.event).toBe('done')

  await control.fail({ path: ASK, times: 1, ...cut(whole.events.length) })
  const first = await receive(ASK, { chatId, text: '讲讲贝叶斯公式' })
  // What arrived must be a beginning of the whole text; for a cut before the first event that is
  // the empty text.
  expect([first.broken, whole.text.startsWith(first.text)]).toEqual([true, true])

  const again = await receive(RECONNECT, { chatId })
  // The sequence counts from 0 without a gap, and the `recover` event itself is number 0.
  expect(again.events.map(({ data }) => data.sequence)).toEqual(again.events.map((_, index) => index))
  expect([again.events[0]?.event, again.events.at(-1)?.event]).toEqual(['recover', 'done'])
  expect(again.text).toBe(whole.text)

  const [tree] = await dataOf<DialogTreeItem[]>(`zidezeze/u/chat_history/all/${chatId}`)
  const answers = tree?.newHistory?.messages?.filter(({ content, role }) => role === 'assistant' && content)
  // Two answers, both whole: the history has the full text of the second one although its stream
  // was cut.
  expect(answers?.map(({ content }) => content)).toEqual([whole.text, whole.text])
})

test('an answer that has begun follows a change of the pace', async () => {
  // So slow that the answer wouldn't end in the time a test has; reaching `done` shows that the
  // new speed took hold on the way.
  await control.setSpeed(0.01)
  const { events } = await receive(ASK, { chatId: await startConversation(), text: '讲一个故事' }, ({ events }) => {
    // Only at the first event, or each later one would send the change again.
    if (events.length === 1) void control.setSpeed(500)
  })
  expect(events.at(-1)?.event).toBe('done')
})

test('a cancelled answer ends at once and keeps what was said', async () => {
  // Slower than usual, so that the cancellation arrives while the answer is still being told.
  await control.setSpeed(5)
  const chatId = await startConversation()
  const { events, text } = await receive(ASK, { chatId, text: '讲一个故事' }, ({ events }) => {
    const requestId = events[0]?.data.requestId
    if (events.length === 50) void call('zidezeze-chat/u/chat_message/cancel', { requestId })
  })
  expect(events.at(-1)?.event).toBe('cancelled')
  const [tree] = await dataOf<DialogTreeItem[]>(`zidezeze/u/chat_history/all/${chatId}`)
  // The history must hold just what the reader received, with nothing added after the
  // cancellation.
  expect(tree?.newHistory?.messages?.at(-1)?.content).toBe(text)
})

test('the history shows every new answer and rating at once', async () => {
  const chatId = await startConversation()
  const read = async () => {
    const [tree] = await dataOf<DialogTreeItem[]>(`zidezeze/u/chat_history/all/${chatId}`)
    const messages = tree?.newHistory?.messages ?? []
    // `told` has an entry for each question and each rating; an answer without a rating adds
    // nothing. So one question gives user, and its rated answer adds like.
    return {
      sid: messages.at(-1)?.reqId,
      told: messages.flatMap(({ role, feedback }) => feedback ?? (role === 'user' ? role : [])),
    }
  }
  await receive(ASK, { chatId, text: '你好' })
  const { sid, told } = await read()
  await dataOf('zidezeze-laptop/u/feedback/judge', { sid, chatId })
  // The second `read` runs after the rating, the first one ran before it.
  expect([told, (await read()).told]).toEqual([['user'], ['user', 'like']])
  await receive(ASK, { chatId, text: '你好' })
  expect((await read()).told).toEqual(['user', 'like', 'user'])
})

test('a stream falls silent, loses an event and lets a strange one in, as asked', async () => {
  const chatId = await startConversation()
  // The cut ends the stream early, which `receive` takes as a break and not as a failure of the
  // test.
  await control.fail({ path: ASK, times: 1, loseFrames: [3], foreignAfterFrames: 5, cutAfterFrames: 8 })
  const { events } = await receive(ASK, { chatId, text: '讲讲贝叶斯公式' })
  const ids = events.map(({ data }) => data.reqId)
  // eight were sent, one of them got lost
  expect([ids.length, ids.filter((id) => id !== ids[0])]).toEqual([7, ['of-another-question']])

  await control.fail({ path: RECONNECT, times: 1, silentAfterFrames: 1 })
  // Read by hand, since `receive` would wait for an end that doesn't come.
  const form = new FormData()
  form.append('chatId', chatId)
  const { body } = await call(RECONNECT, form)
  const reader = body?.getReader()
  await reader?.read()
  // Whichever is first wins: another chunk, or 300 milliseconds without one.
  const more = await Promise.race([reader?.read().then(() => 'more'), wait(300, 'silence')])
  // Lets go of the connection, which would otherwise stay open.
  await reader?.cancel()
  expect(more).toBe('silence')
})
