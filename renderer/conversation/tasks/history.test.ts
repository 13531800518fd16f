/*
 * Feeds stored records through the conversion and checks the messages that come out: their order,
 * ids, streaming flags and timing. The smaller cases cover how a thought finds the answer it
 * belongs to, and which snapshots count as no history at all.
 */
import { expect, test } from 'vitest'
import { parseFields } from '../values'
import { historyToTaskMessages, isMalformedHistory } from './history'

const call = (id: string) => ({ id, function: { name: 'web_search', arguments: `{"q":"${id}"}` } })

test('a stored task reads as it was lived: calls show with their result, or as still running', () => {
  const messages = historyToTaskMessages('7', [
    { role: 'user', content: '[X](skill://x?type=0&id=x)q', chatId: 't1' },
    { role: 'tool_calls', toolCalls: [call('c1'), call('c2')], timestamp: 1000 },
    { role: 'tool_result', toolCallId: 'c1', content: 'found', timestamp: 3500 },
    { role: 'assistant', id: 'm1', content: 'a' },
  ])
  // The open call c2 precedes c1 because it is drawn where the calls were stored, while c1 is
  // drawn at the place of its result.
  expect(messages.map(({ id, role, content, streaming }) => [id, role, content, streaming])).toEqual([
    ['th_history_7_0', 'user', 'q', false],
    ['th_status_7_0', 'status', '', false],
    ['th_history_tool_c2', 'tool', '{"q":"c2"}', true],
    ['th_history_tool_c1', 'tool', 'found', false],
    ['th_assistant_m1', 'assistant', 'a', false],
  ])
  expect(messages.every(({ metadata }) => metadata?.historyHydrated)).toBe(true)
  expect(messages[0]?.skills).toEqual([{ name: 'x', displayname: 'X' }])
  // Only the calls and the result have a time, so the turn lasts 3500 - 1000 = 2500 ms.
  expect(messages[1]?.metadata).toMatchObject({ startAtMs: 1000, elapsedMs: 2500 })
  expect(messages[3]?.metadata).toMatchObject({ toolInput: '{"q":"c1"}', toolOutput: 'found' })
})

// The thought takes over the id "m5" only when the history has a message "m5" of the same run.
test.each([
  ['s1', 'th_assistant_m5'],
  ['s2', 'th_assistant_m5-reasoning'],
])('a thought of run %s beside an answer of run s1 gets the id %s', (run, id) => {
  const stored = (messageId: string, session_id: string) => ({
    role: 'assistant',
    id: messageId,
    metadata: { session_id },
  })
  expect(historyToTaskMessages('7', [stored('m5-reasoning', run), stored('m5', 's1')])[0]?.id).toBe(id)
})

test.each([
  ['{"messages":null}', false],
  ['{"messages":[]}', false],
  ['{}', true],
])('%s is malformed: %s', (text, expected) => expect(isMalformedHistory(parseFields(text)!)).toBe(expected))
