/*
 * Checks that `soundRecords` keeps the entries whose fields have the demanded types, and makes an
 * empty list of anything that is no list.
 */
import { expect, test } from 'vitest'
import { soundRecords } from './soundRecords'

const sound = { id: 'a', createdAt: 1 }

test.each([
  ['entries of other kinds', [null, 7, 'a', { id: 'b' }, { id: 3, createdAt: 1 }, sound], [sound]],
  ['no list at all', { 0: sound }, []],
])('of a store with %s the sound ones are left', (_what, stored, expected) =>
  expect(soundRecords<typeof sound>(stored, { id: 'string', createdAt: 'number' })).toEqual(expected),
)
