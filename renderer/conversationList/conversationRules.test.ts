/*
 * Checks two pure rules by table: how a stored conversation opens, given its list entry and its
 * record, and which ids a query may name.
 */
import { expect, test } from 'vitest'
import { chatIdFromQuery, openingOf } from './conversationRules'

// The record is judged before the entry, so the task with specialType 3 still opens for work. For
// the agent row answer_question is a retained capability, but botId makes the conversation
// read-only, and that alone empties the capability.
test.each([
  ['a plain conversation', {}, { buttonsName: 'normal', funcType: '通用' }, '', 0, false],
  ['one that nothing is known of', {}, null, '', 0, false],
  ['a task', {}, { funcType: '任务助理' }, '', 0, false, 'work'],
  ['a task, whatever its list entry says', { specialType: 3 }, { type: 'task_helper' }, '', 0, false, 'work'],
  ['a translation goes on as one', {}, { buttonsName: 'text_translation' }, 'text_translation', 29, false],
  ['an agent conversation', { botId: 7 }, { buttonsName: 'answer_question' }, '', 0, true],
  ['a conversation with a character', { personalityId: '501' }, {}, '', 0, true],
  ['slides', { specialType: 2 }, {}, '', 0, true],
  ['a retired capability', {}, { buttonsName: 'help_read' }, '', 0, true],
  ['a retired function', {}, { buttonsName: 'normal', funcType: '合同审查' }, '', 0, true],
])('%s opens as it should', (_what, item, record, buttonsName, buttonsType, readOnly, mode = 'chat') => {
  expect(openingOf({ id: 1, ...item }, record)).toEqual({ mode, capability: { buttonsName, buttonsType }, readOnly })
})

// Number rounds 9007199254740993 to 9007199254740992, which is no safe integer, so no neighbouring
// id is opened by mistake. A missing chatId is null, becomes 0 and fails the test for positive
// ids.
test.each([
  ['?chatId=42', 42],
  ['a=1&chatId=42', 42],
  ['?chatId=0', undefined],
  ['?chatId=-3', undefined],
  ['?chatId=1.5', undefined],
  ['?chatId=9007199254740993', undefined],
  ['?chatId=abc', undefined],
  ['', undefined],
])('the query "%s" names conversation %s', (query, id) => expect(chatIdFromQuery(query)).toBe(id))
