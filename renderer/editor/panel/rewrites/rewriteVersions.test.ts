/*
 * Checks how words are counted and how a version ends. Each ending folds its events into a fresh
 * version with growVersion, closes it with endVersion and compares only the fields that the case
 * names.
 */
import { expect, test } from 'vitest'
import { beginVersion, calculateWordCount, endVersion, growVersion } from './rewriteVersions'

// The second text gives 5: AI, 中, 文, ABC and def. Digits and punctuation count for nothing.
test.each([
  ['中文 word', 3],
  ['AI中文ABC def', 5],
  ['123，。', 0],
])('%s has %i words', (text, words) => expect(calculateWordCount(text)).toBe(words))

const message = { event: 'message', content: '新的', messageId: 7, modelName: 'M' } as const
/**
 * Without this event a version isn't whole, and endVersion turns it into an error.
 */
const end = { event: 'message_end' } as const

test.each([
  ['a whole one', [message, end], undefined, { status: 'completed', content: '新的', messageId: '7', modelName: 'M' }],
  [
    'an error on the way',
    [message, { event: 'error', errorMsg: '忙' } as const],
    undefined,
    { status: 'error', error: '忙' },
  ],
  ['text that comes with the end', [message, { ...end, content: '话' }], undefined, { content: '新的话' }],
  ['a stream that closes before its end', [message], undefined, { status: 'error', error: '网络请求失败' }],
  ['a lost connection', [message], '断了', { status: 'error', error: '断了' }],
  ['no text at all', [{ event: 'terminate' } as const], undefined, { status: 'error' }],
])('a version ends: %s', (_what, events, failure, expected) =>
  expect(endVersion(events.reduce(growVersion, beginVersion(2)), failure)).toMatchObject(expected),
)
