/*
 * Checks two rules for finished answers without drawing anything: when reading aloud is offered,
 * and which turns end up in a share link.
 */
import { expect, test } from 'vitest'
import type { NewLineTurn } from '../conversation/records'
import { canReadAloud } from './actions/canReadAloud'
import { buildShareEntries } from './actions/sharing/shareEntries'

/**
 * With these values nothing speaks for reading aloud, so each row below shows the effect of just
 * the fields it changes.
 */
const plain = { isTtsLanguage: false, isNewLineHistory: false, hasReadableMessage: true, usedPlugin: false }

test.each<[string, Partial<Parameters<typeof canReadAloud>[0]>, boolean]>([
  ['an unknown language', {}, false],
  ['a language with a voice', { isTtsLanguage: true }, true],
  ['the newer protocol', { isNewLineHistory: true }, true],
  ['a plugin', { isTtsLanguage: true, usedPlugin: true }, false],
  ['a plugin, for accounts that hear everything', { usedPlugin: true, accountType: 2 }, true],
  ['a deep report, even for them', { accountType: 2, protocolType: 1 }, false],
])('reading aloud with %s', (_what, answer, expected) => expect(canReadAloud({ ...plain, ...answer })).toBe(expected))

test('a link leads to answered rounds of a stored conversation, each once', () => {
  // An empty `reqId` makes a turn that has no response yet.
  const turn = (reqId: string, chatId: string) => {
    const response = reqId && { newLineData: { session: { reqId } } }
    return { request: {}, response: response || null, chatId } as unknown as NewLineTurn
  }
  // The second turn has no answer, the third repeats 'a', and 'new' is no number. What remains
  // keeps its place among all turns, so 'b', trimmed, has the order 3 and not 1.
  const turns = [turn('a', '7'), turn('', '7'), turn('a', '7'), turn(' b ', '7'), turn('c', 'new')]
  expect(buildShareEntries(turns)).toEqual([
    { conversationId: 7, reqId: 'a', shareOrder: 0 },
    { conversationId: 7, reqId: 'b', shareOrder: 3 },
  ])
})
