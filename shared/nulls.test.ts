/*
 * Checks that nulls vanish from parsed JSON at any depth, yet can be recovered from the cleaned
 * copies.
 */
import { expect, test } from 'vitest'
import { asItCame, parseWithoutNulls, withGaps } from './nulls'

// toStrictEqual tells an absent field from one holding undefined, so `a` must really be gone.
test.each([
  ['a field, however deep', '{"a":null,"b":[{"c":{"d":null,"e":1}}]}', { b: [{ c: { e: 1 } }] }],
  ['entries of lists', '[null,[null,1],null]', [[1]]],
  ['the whole answer', 'null', undefined],
  ['no other empty value, and not the word', '[0,"",false,[],{},"null"]', [0, '', false, [], {}, 'null']],
])('takes out %s', (_what, text, expected) => expect(parseWithoutNulls(text)).toStrictEqual(expected))

// Originals are found by object identity, so both calls need the very objects that the parse
// returned.
test('a record can go back as it came, and a list can be read by its positions', () => {
  const text = '{"record":{"a":null,"list":[1,null]},"places":[null,{"b":null},2]}'
  const { record, places } = parseWithoutNulls(text) as { record: object; places: unknown[] }
  expect(asItCame(record)).toStrictEqual({ a: null, list: [1, null] })
  expect(withGaps(places)).toStrictEqual([undefined, {}, 2])
})
