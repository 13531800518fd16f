/*
 * Checks which sid an answer's document opens with: the answer's own, else that of the newest
 * record that has one, else an empty string. Records stand newest first.
 */
import { expect, test } from 'vitest'
import type { ChatAnswerRecord } from '../../conversation'
import { getEditorHandoffParams } from './handOff'

const answer = (sid?: string) => ({ origin: 'resp', message: '', sid }) as ChatAnswerRecord

test.each([
  ['its own sid', answer('own'), [answer('last')], 'own'],
  ['the last one', answer(), [answer(), answer('last'), answer('first')], 'last'],
  ['none', answer(), [answer()], ''],
])('an answer opens in the editor with %s', (_why, item, records, sid) =>
  expect(getEditorHandoffParams({ chatId: '1', ssoSessionId: '', item, records }).sid).toBe(sid),
)
