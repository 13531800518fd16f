/*
 * Sends values through `pack` and `unpack` and compares what comes out with what went in, then
 * checks which values are refused.
 */
import { expect, test } from 'vitest'
import { pack, unpack } from './values'

test.each([
  ['plain values', { text: '你好', list: [1, null, true], nested: { a: { b: 2 } } }],
  ['what JSON lacks', { nothing: undefined, big: 12n, numbers: [NaN, Infinity, -0] }],
  ['dates, maps and sets', { when: new Date(5), map: new Map([['a', new Set([1, undefined])]]) }],
  ['bytes', { bytes: new Uint8Array([0, 255, 7]), floats: new Float64Array([1.5]), buffer: new ArrayBuffer(3) }],
  ['an object with the mark of the coding', { $: 'date', value: 'not a date' }],
  ['errors', new RangeError('too much')],
])('%s arrive as they were sent', (_name, value) => expect(unpack(pack(value))).toEqual(value))

test('a function is refused, and so is an object that holds itself', () => {
  const loop: { self?: object } = {}
  loop.self = loop
  // The function and the symbol are refused by their type, the loop because it is among its own
  // parents, and the promise because `encodeObject` has no case for it.
  for (const value of [{ call: () => 1 }, loop, [Symbol('x')], Promise.resolve()])
    expect(() => pack(value)).toThrow('An object could not be cloned.')
})
