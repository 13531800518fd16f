/*
 * Checks two pure functions by tables of cases: how turns and older messages merge into one order,
 * and which selections of rounds may be shared. Small builders fill in the fields a case doesn't
 * care about, so each row shows just what decides its outcome.
 */
import { expect, test } from 'vitest'
import type { ChatRecord, NewLineTurn } from '../conversation/records'
import { type ShareEntry, validateShareSelection } from './actions/sharing/shareSelection'
import { mergeTurnsWithLegacyMessages } from '../answers/timeline/mergeTurnsWithLegacyMessages'

/**
 * The extra request fields are spread last, so a case can add an id such as sameReqId or override
 * a default.
 */
const turn = (key: string, order?: number, request: object = {}): NewLineTurn => ({
  key,
  chatId: 1,
  request: { origin: 'req', message: '', conversationOrder: order, ...request },
  response: null,
  processItems: [],
  tools: [],
  reasoning: '',
  answer: '',
  donePayload: null,
  error: null,
  streaming: false,
  cancelled: false,
})
const question = (id: string, more: object = {}): ChatRecord => ({ origin: 'req', message: '', id, ...more })
const answer = (sid: string, more: object = {}): ChatRecord => ({ origin: 'resp', message: '', sid, ...more })

// Each row holds its title, the turns, the messages and the expected keys in order. The keys tell
// the source, new or legacy, and an empty string means that no entry is left.
test.each<[string, NewLineTurn[], ChatRecord[], string]>([
  ['the list begins with the newest', [], [answer('2'), question('1')], 'legacy:1 legacy:2'],
  ['by number', [turn('b', 2), turn('a', 0)], [answer('1', { conversationOrder: 1 })], 'new:a legacy:1 new:b'],
  ['without numbers after as many as there are turns', [turn('t', Date.now())], [answer('1')], 'legacy:1 new:t'],
  [
    'a turn before its equals',
    [turn('t', 1)],
    [question('2', { conversationOrder: 1 }), answer('1')],
    'new:t legacy:1 legacy:2',
  ],
  ['a question that became a turn', [turn('t', 0, { sameReqId: 'q' })], [question('', { reqId: 'q' })], 'new:t'],
  ['an answer of the newer protocol', [], [answer('1', { newLineData: {} })], ''],
  ['without any id', [], [question(''), question('')], 'legacy:0 legacy:1'],
])('%s', (_case, turns, messages, expected) => {
  const keys = mergeTurnsWithLegacyMessages(turns, messages).map(({ key }) => key)
  // Comparing one joined string checks order, number and absence of entries at once.
  expect(keys.join(' ')).toBe(expected)
})

const entry = (reqId: string, shareOrder?: number, conversationId = 7): ShareEntry => ({
  conversationId,
  reqId,
  shareOrder,
})
/**
 * Every id differs, so dropping duplicates can't bring the count under the limit.
 */
const many = (count: number): ShareEntry[] => Array.from({ length: count }, (_, index) => entry(`r${index}`, index))

test('rounds are shared in their order, each once', () => {
  // The ids are trimmed and sorted by shareOrder: ' a ' with 1 comes first, b with 2 next, its
  // repeat with 3 is dropped, and the one without a number goes last.
  const entries = [entry('last'), entry('b', 2), entry(' a ', 1), entry('b', 3)]
  expect(validateShareSelection(entries)).toEqual({ chatId: 7, reqList: ['a', 'b', 'last'] })
  // Fifty rounds still pass; the table below has 51 refused.
  expect(validateShareSelection(many(50)).reqList).toHaveLength(50)
})

// The first column is both the test's title and the text that the thrown message must contain.
test.each<[string, ShareEntry[] | undefined]>([
  ['请先选择需要分享的对话', undefined],
  ['请先选择需要分享的对话', []],
  ['最多选择50轮对话', many(51)],
  ['分享会话标识无效', [entry('a', 0, 0)]],
  ['请选择同一会话中的对话', [entry('a', 0), entry('b', 1, 8)]],
  ['分享轮次标识无效', [entry(' ')]],
  ['分享轮次标识无效', [entry('a/b')]],
  ['分享轮次标识无效', [entry('a'.repeat(257))]],
])('%s', (message, entries) => expect(() => validateShareSelection(entries)).toThrow(message))
