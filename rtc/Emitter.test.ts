/*
 * Checks with three handlers of one event that a failing one in front doesn't keep the later ones
 * from being called, and that one added with once hears 1 but not 2.
 */
import { expect, test, vi } from 'vitest'
import { Emitter } from './Emitter'

test('a handler that throws is reported, and the others are told', () => {
  const logger = { error: vi.fn() }
  const emitter = new Emitter<{ change: [value: number] }>(logger)
  const failure = new Error('of the page')
  const [once, always] = [vi.fn(), vi.fn()]
  const fail = () => {
    throw failure
  }
  emitter.on('change', fail)
  emitter.once('change', once)
  emitter.on('change', always)
  emitter.emit('change', 1)
  expect(logger.error).toHaveBeenCalledExactlyOnceWith('a handler of "change" failed', failure)
  emitter.off('change', fail)
  emitter.emit('change', 2)
  expect([once.mock.calls, always.mock.calls]).toEqual([[[1]], [[1], [2]]])
  expect(logger.error).toHaveBeenCalledOnce()
})
