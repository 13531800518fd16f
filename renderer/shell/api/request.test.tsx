/*
 * Runs `request` against a stubbed `fetch` and host channel, and checks both what the caller gets
 * and what the application does beside it. The tests vary the base request `ask` and turn failures
 * into comparable values with `settle`. Some state lives in modules and outlasts a test, such as
 * the latches against repeated notices, so the cleanup has to run them out.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { popups } from '../popups'
import { ClientError, isCancelled } from './clientError'
import { failureText } from './failureText'
import { request } from './request'
import { sendEarly } from './send'

const ask = { method: 'POST', address: 'http://service.test/a', body: '{}' }
const fetched = vi.fn<typeof fetch>()
const sent = vi.fn()

beforeEach(() => {
  // Only timeouts are faked: promises settle as usual, while the latches wait until a test moves
  // the clock.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  vi.stubGlobal('fetch', fetched)
  vi.spyOn(console, 'info').mockImplementation(vi.fn())
  vi.spyOn(console, 'error').mockImplementation(vi.fn())
  vi.spyOn(popups.message, 'error').mockImplementation(vi.fn())
  sent.mockResolvedValue({ success: true })
  window.pageChannel = {
    send: vi.fn(),
    invoke: sent,
    receive: () => undefined,
    removeListener: vi.fn(),
    getStoreValue: vi.fn(),
  }
  window.location.hash = '#/desk'
})
afterEach(() => {
  // Releases the latches of `showSuspension` and `returnToDesk`, which would swallow the notices
  // of the next test. It has to happen while the timers are still fake.
  vi.runAllTimers()
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
  vi.clearAllMocks()
  delete window.pageChannel
  window.location.hash = ''
})

const envelope = (code: number, desc = 'text') => ({ code, desc, data: 'data' })
/**
 * Turns a rejection into a value, so one table can hold answers and failures. Errors other than
 * `ClientError` come through whole.
 */
const settle = (promise: Promise<unknown>) =>
  promise.catch((error: unknown) => (error instanceof ClientError ? { failed: error.code, msg: error.msg } : error))

// Code 10003, for example, rejects with 200 elsewhere, but on `#/ban` the caller gets the whole
// envelope. 80000 and 90000 fail alike on both.
test.each([
  [0, 'data', 'data'],
  [80000, { failed: 101, msg: 'text' }, { failed: 101, msg: 'text' }],
  [90000, { failed: 101, msg: 'text' }, { failed: 101, msg: 'text' }],
  [99900, undefined, envelope(99900)],
  [10003, { failed: 200, msg: 'text' }, envelope(10003)],
  [10004, undefined, envelope(10004)],
  [12345, { failed: 200, msg: 'text' }, envelope(12345)],
])('business code %i, elsewhere and on the suspension page', async (code, elsewhere, onSuspensionPage) => {
  // Makes a new response for each call, since a body can be read only once.
  fetched.mockImplementation(async () => Response.json(envelope(code)))
  expect(await settle(request(ask))).toEqual(elsewhere)
  window.location.hash = '#/ban'
  expect(await settle(request(ask))).toEqual(onSuspensionPage)
})

// The status outweighs the envelope: HTTP 500 fails with 100 although its body says code 0.
test.each<[string, () => Promise<Response>, number, string]>([
  ['no answer', () => Promise.reject(new TypeError('Failed to fetch')), 100, '响应超时，请重试'],
  ['HTTP 500 with an envelope', async () => Response.json(envelope(0), { status: 500 }), 100, '响应超时，请重试'],
  ['HTTP 401', async () => Response.json(envelope(0), { status: 401 }), 101, '尚未登录，请重新登录'],
  ['an empty body', async () => new Response(''), 200, ''],
  ['a page in place of an envelope', async () => new Response('<html>'), 200, ''],
])('%s', async (_why, answer, failed, msg) => {
  fetched.mockImplementation(answer)
  expect(await settle(request(ask))).toEqual({ failed, msg })
})

test('`flag` false refuses only the calls that heed it', async () => {
  fetched.mockImplementation(async () => Response.json({ ...envelope(0), flag: false }))
  expect(await settle(request(ask))).toBe('data')
  expect(await settle(request({ ...ask, heedsFlag: true }))).toEqual({ failed: 200, msg: 'text' })
})

test('nulls reach no caller, also not from an early answer; an answer of null is an answer', async () => {
  fetched.mockResolvedValueOnce(Response.json({ code: 0, data: { list: [null, 1], more: null } }))
  fetched.mockResolvedValueOnce(Response.json({ code: 0, data: null }))
  sendEarly(ask)
  // Strict, because `toEqual` would also accept `more: undefined`; the key itself has to be gone.
  expect(await request(ask)).toStrictEqual({ list: [1] })
  expect(await request({ ...ask, mustAnswer: true })).toBeUndefined()
})

// The stub never answers and rejects only on abort, so the limit alone can end this call.
test('the time limit ends a call', async () => {
  fetched.mockImplementation(
    (_address, init) =>
      new Promise((_resolve, reject) => init?.signal?.addEventListener('abort', () => reject(new Error()))),
  )
  expect(await settle(request({ ...ask, timeLimit: 5 }))).toEqual({ failed: 100, msg: '响应超时，请重试' })
})

test('the newest of identical requests proceeds, the older one is no failure to show', async () => {
  fetched.mockImplementation(
    (_address, init) =>
      new Promise((resolve, reject) => {
        init?.signal?.addEventListener('abort', () => reject(new Error('aborted')))
        setTimeout(() => resolve(Response.json(envelope(0))), 10)
      }),
  )
  const older = settle(request(ask))
  const newer = request(ask)
  const other = request({ ...ask, body: '{"a":1}' })
  // Awaited before the timers run, so the older call ends by its abort and not by an answer.
  const superseded = await older
  expect([isCancelled(superseded), failureText(superseded, 'failed')]).toEqual([true, undefined])
  vi.runAllTimers()
  expect(await Promise.all([newer, other])).toEqual(['data', 'data'])
})

test('ten calls of a suspended account lead to its page once and forget the identity once', async () => {
  fetched.mockImplementation(async () => Response.json(envelope(10004)))
  // Different bodies keep the ten calls from cancelling each other as identical requests.
  await Promise.all(Array.from({ length: 10 }, (_, i) => request({ ...ask, body: `${i}` })))
  await vi.advanceTimersByTimeAsync(100)
  expect(sent.mock.calls).toEqual([['navigate:route', 'ban'], ['session:clear']])
})

test('a suspended account that can not be shown its page keeps its identity', async () => {
  sent.mockResolvedValue({ success: false, error: 'Tab not found' })
  fetched.mockImplementation(async () => Response.json(envelope(10004)))
  await request(ask)
  await vi.advanceTimersByTimeAsync(100)
  // Without `success` the navigation counts as failed, and `showSuspension` returns before it
  // clears the session.
  expect(sent.mock.calls).toEqual([['navigate:route', 'ban']])
})

test('who was signed out elsewhere is told once at a time, though newer notices may push that one out', async () => {
  fetched.mockImplementation(async () => Response.json(envelope(10003)))
  const tell = async (): Promise<number> => {
    await settle(request(ask))
    return vi.mocked(popups.message.error).mock.calls.length
  }
  expect([await tell(), await tell()]).toEqual([1, 1])
  // Exactly the time that `returnToDesk` holds its latch, so the next refusal is told again.
  await vi.advanceTimersByTimeAsync(5_000)
  expect(await tell()).toBe(2)
})

test('a deleted account is announced to the page', async () => {
  const heard = vi.fn()
  window.addEventListener('show-back-modal', (event) => heard((event as CustomEvent).detail), { once: true })
  fetched.mockImplementation(async () => Response.json(envelope(99900, '')))
  await request(ask)
  expect(heard).toHaveBeenCalledWith({ message: '您的Ondrel账号已经注销', code: 99900 })
})

// `sendEarly` makes the first fetch. A good answer serves one request and the second fetches: 2
// calls. After code 80000 both requests fetch: 3 calls.
test.each([
  ['a good early answer serves the next call only', 0, ['early', 'later'], 2],
  ['any other early answer is asked for again', 80000, ['later', 'later'], 3],
])('%s', async (_what, code, expected, calls) => {
  fetched.mockResolvedValueOnce(Response.json({ code, data: 'early' }))
  fetched.mockImplementation(async () => Response.json({ code: 0, data: 'later' }))
  sendEarly(ask)
  expect([await request(ask), await request(ask)]).toEqual(expected)
  expect(fetched).toHaveBeenCalledTimes(calls)
})
