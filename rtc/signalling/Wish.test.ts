import { expect, test, vi } from 'vitest'
import { ResultCode } from '../types/media'
import { Wish } from './Wish'

function makeWish(isReady: boolean, ...outcomes: ('lost' | { result: unknown } | { error: string })[]) {
  const state = { isReady }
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
  expect(send.mock.calls).toEqual([['l']])
  expect(heard.mock.calls).toEqual([
    [ResultCode.Success, null],
    [ResultCode.Success, null],
  ])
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

test('a refused wish is over', async () => {
  const { send, wish } = makeWish(true, { error: 'no' })
  const heard = vi.fn()
  wish.set('l', heard)
  await vi.waitFor(() => expect(heard).toHaveBeenCalledExactlyOnceWith(ResultCode.Failed, 'no'))
  await wish.deliver()
  expect(send).toHaveBeenCalledOnce()
})
