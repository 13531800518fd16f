/*
 * Checks how persist tries again, gives up and stops, with a bare client and fake timers so that
 * its pauses take no real time. Each test starts it through begin, moves the clock on and then
 * awaits its end.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Ending } from '../Ending'
import { RTC_ERROR_CODES, RtcError } from '../errors'
import { persist } from './persisting'
import type { RtcClient } from './RtcClient'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const refusal = new RtcError({ code: RTC_ERROR_CODES.SUBSCRIBE_FAILED, message: 'no' })

function begin(attempt: () => Promise<unknown>) {
  const emitter = { emit: vi.fn() }
  const client = { stay: new Ending(), emitter, logger: { warn: vi.fn() } }
  // An object rather than a plain value, so that a test can change the answer while persist is
  // already running.
  const state = { isWanted: true }
  const done = persist(client as unknown as RtcClient, () => state.isWanted, attempt)
  return { ...client, state, done }
}

test('what is refused once is tried again', async () => {
  const attempt = vi.fn().mockRejectedValueOnce(refusal).mockResolvedValue(true)
  const { emitter, done } = begin(attempt)
  await vi.runAllTimersAsync()
  await done
  expect(attempt).toHaveBeenCalledTimes(2)
  expect(emitter.emit).not.toHaveBeenCalled()
})

test('what is refused again and again is told', async () => {
  const { emitter, done } = begin(() => Promise.reject(refusal))
  await vi.runAllTimersAsync()
  await done
  // Four pauses of 1, 2, 5 and 10 s lie between five attempts; only the fifth failure is emitted,
  // as the very same error.
  expect(emitter.emit).toHaveBeenCalledExactlyOnceWith('error', refusal)
})

test.each([
  ['nobody wants it any more', ({ state }: ReturnType<typeof begin>) => void (state.isWanted = false)],
  ['the stay is over', ({ stay }: ReturnType<typeof begin>) => stay.end(new Error('left'))],
])('it ends without a word when %s', async (_case, end) => {
  const attempt = vi.fn().mockRejectedValue(refusal)
  const begun = begin(attempt)
  // By 10 ms the first attempt has failed and the pause of 1,000 ms is running, so the end falls
  // between two attempts.
  await vi.advanceTimersByTimeAsync(10)
  end(begun)
  await vi.runAllTimersAsync()
  await begun.done
  expect(attempt).toHaveBeenCalledOnce()
  expect(begun.emitter.emit).not.toHaveBeenCalled()
  expect(vi.getTimerCount()).toBe(0)
})
