/*
 * Checks how a Wish behaves when answers are granted, refused or lost, and when the server can't
 * be told yet. A scripted sender stands for the server, and the tests compare what it was sent
 * with what the callbacks heard.
 */
import { expect, test, vi } from 'vitest'
import { ResultCode } from '../types/media'
import { Wish } from './Wish'

function makeWish(isReady: boolean, ...outcomes: ('lost' | { result: unknown } | { error: string })[]) {
  const state = { isReady }
  // Each sending uses up the next outcome; once they have run out, the server grants everything.
  const send = vi.fn(async (_value: string) => outcomes.shift() ?? { result: {} })
  return { state, send, wish: new Wish({ known: 'h', send, isReady: () => state.isReady }) }
}

test('what is wished during a loss is told once afterwards, and everybody who asked hears of it', async () => {
  const { state, send, wish } = makeWish(false)
  const heard = vi.fn()
  wish.set('m', heard)
  wish.set('l', heard)
  expect(send).not.toHaveBeenCalled()
  state.isReady = true
  await wish.deliver()
  // 'l' replaced 'm' before anything could be sent, so one request answers both callbacks.
  expect(send.mock.calls).toEqual([['l']])
  expect(heard.mock.calls).toEqual([
    [ResultCode.Success, null],
    [ResultCode.Success, null],
  ])
})

test.each([
  ['granted', { result: {} }, [ResultCode.Success, null]],
  ['refused', { error: 'no' }, [ResultCode.Failed, 'no']],
] as const)('who wishes the same before it is %s hears of it, too', async (_outcome, outcome, told) => {
  const { send, wish } = makeWish(true, outcome)
  const [first, second] = [vi.fn(), vi.fn()]
  wish.set('l', first)
  // The first 'l' is still on its way, so this callback waits in the queue and is answered along
  // with the first.
  wish.set('l', second)
  await vi.waitFor(() => expect(first).toHaveBeenCalledExactlyOnceWith(...told))
  expect(second).toHaveBeenCalledExactlyOnceWith(...told)
  expect(send).toHaveBeenCalledOnce()
})

test('a wish whose answer was lost is told again', async () => {
  const { send, wish } = makeWish(true, 'lost')
  const heard = vi.fn()
  wish.set('l', heard)
  await vi.waitFor(() => expect(send).toHaveBeenCalledOnce())
  expect(heard).not.toHaveBeenCalled()
  await wish.deliver()
  expect(heard).toHaveBeenCalledExactlyOnceWith(ResultCode.Success, null)
})

test('what is taken back after a lost answer is told, as the server may have heard the first', async () => {
  const { send, wish } = makeWish(true, 'lost')
  wish.set('l', vi.fn())
  await vi.waitFor(() => expect(send).toHaveBeenCalledOnce())
  wish.set('h', vi.fn())
  // The server is still recorded as knowing 'h', so comparing values alone would send nothing; the
  // lost answer forces the request.
  expect(send.mock.calls).toEqual([['l'], ['h']])
})

test('a refused wish is over', async () => {
  const { send, wish } = makeWish(true, { error: 'no' })
  const heard = vi.fn()
  wish.set('l', heard)
  await vi.waitFor(() => expect(heard).toHaveBeenCalledExactlyOnceWith(ResultCode.Failed, 'no'))
  // The refusal has set the wanted value back to 'h', which the server knows, so nothing is left
  // to send.
  await wish.deliver()
  expect(send).toHaveBeenCalledOnce()
})
