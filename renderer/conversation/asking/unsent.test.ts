import { expect, test } from 'vitest'
import type { ChatRecord, NewLineTurn } from '../records'
import { findUnsent, insertUnsent } from './unsent'

/** "甲" has arrived, "甲!" has not. */
const turn = (name: string): NewLineTurn =>
  ({
    request: { origin: 'req', message: name.replace('!', '') },
    response: name.endsWith('!') ? null : { sid: name },
    error: name.endsWith('!') ? { reason: 'network' } : null,
  }) as unknown as NewLineTurn
/** The same in the older protocol, newest first. */
const records = (name: string): ChatRecord[] => [
  name.endsWith('!')
    ? { origin: 'resp', message: '', failure: 'network' }
    : { origin: 'resp', message: '好', sid: name },
  { origin: 'req', message: name.replace('!', '') },
]

test.each([
  ['where it was asked', '甲 乙! 丙', '甲 丙', '甲 乙 丙'],
  ['before everything', '甲! 乙', '乙', '甲 乙'],
  ['two of them in their order', '甲 乙! 丙! 丁', '甲 丁', '甲 乙 丙 丁'],
  ['not once it was asked again by hand', '甲 乙! 丙 乙', '甲 丙 乙', '甲 丙 乙'],
  ['though the same was asked before', '甲 乙 甲!', '甲 乙', '甲 乙 甲'],
  ['not when it has arrived all the same', '甲 乙!', '甲 乙', '甲 乙'],
])('a question that never arrived stands there %s', (_where, shown, stored, expected) => {
  const [before, known] = [shown.split(' '), stored.split(' ')]
  const ofTurns = insertUnsent(
    { turns: known.map(turn), mergedList: [] },
    findUnsent({ turns: before.map(turn), mergedList: [] }),
  )
  expect(ofTurns.turns.map(({ request }) => request?.message).join(' ')).toBe(expected)

  const older = (names: string[]) => ({ turns: [], mergedList: names.toReversed().flatMap(records) })
  const { mergedList } = insertUnsent(older(known), findUnsent(older(before)))
  const questions = mergedList.filter(({ origin }) => origin === 'req').map(({ message }) => message)
  expect(questions.toReversed().join(' ')).toBe(expected)
})
