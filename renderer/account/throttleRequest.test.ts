/*
 * Makes three calls in a row under fake timers and checks which of them `throttleRequest` really
 * runs.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { throttleRequest } from './throttleRequest'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test.each<[string, boolean, boolean, number[]]>([
  ['after a success the work is done', true, false, [1]],
  ['after a failure the newest call has its turn', false, false, [1, 3]],
  ['unless it is no longer wanted', false, true, [1]],
])('%s', async (_why, succeeds, isForgotten, expected) => {
  const run = vi.fn(async (_call: number) => succeeds)
  const throttled = throttleRequest(run, 1000)
  for (const call of [1, 2, 3]) throttled.request(call)
  if (isForgotten) throttled.forget()
  // Call 1 runs at once, and 3 replaces 2 while waiting. The 5000 ms cover the pause of 1000 and
  // the one after a second run.
  await vi.advanceTimersByTimeAsync(5000)
  expect(run.mock.calls.flat()).toEqual(expected)
})
