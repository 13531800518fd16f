/*
 * Exercises the store of task conversations: which ones are forgotten when there are too many,
 * what happens to writes without a target, and how an event finds the message it continues. The
 * store is shared by all tests here, so its state is put back before each.
 */
import { beforeEach, expect, test } from 'vitest'
import { findTurnAssistant, getSourceMessageId, TASK_CHAT_LIMIT, useTaskHelperStore } from './store'
import type { TaskHelperMessage } from './types'

/**
 * Called anew for every look, because an earlier state object does not show later changes.
 */
const store = useTaskHelperStore.getState
const message = (id: string, role: TaskHelperMessage['role'] = 'assistant', source?: string): TaskHelperMessage => ({
  id,
  role,
  content: id,
  ...(source && { metadata: { sourceMessageId: source } }),
})
beforeEach(() => useTaskHelperStore.setState({ ...useTaskHelperStore.getInitialState() }))

test('the conversation on the screen is never forgotten, the least recently used one is', () => {
  store().setMessages('open', [message('m')])
  // Starts at 1, so that together with "open" the limit is reached exactly and "new" is one too
  // many. "c1" has to go, although "open" was written before it.
  for (let chat = 1; chat < TASK_CHAT_LIMIT; chat++) store().appendMessageInChat(`c${chat}`, message('m'))
  store().appendMessageInChat('new', message('m'))
  expect(Object.keys(store().messagesByChatId)).toHaveLength(TASK_CHAT_LIMIT)
  expect(store().messagesByChatId).not.toHaveProperty('c1')
  expect(store().getMessages()).toEqual([message('m')])
})

test('nothing is written where no conversation is open or known', () => {
  store().appendMessage(message('m'))
  store().updateMessageInChat('unknown', 'm', { content: 'x' })
  expect(store()).toMatchObject({ messagesByChatId: {}, chatAccessOrder: [] })
  // Compares identity: a fresh empty list on each read would look like a change to a subscribed
  // component.
  expect(store().getMessages()).toBe(store().getMessages())
})

// Suffixes of thoughts are cut off, and an id noted on reconnect wins over the original source.
test.each([
  [{ id: 'th_assistant_m9_process_reasoning' }, 'm9'],
  [{ id: 'x', metadata: { sourceMessageId: 'm5-reasoning' } }, 'm5'],
  [{ id: 'x', metadata: { sourceMessageId: 'm5', reconnectSourceMessageId: 'r2' } }, 'r2'],
])('source of %j', (drawn, source) => expect(getSourceMessageId(drawn)).toBe(source))

// Both "a" and "b" come from "m1", with a tool between them, and the earlier one is continued.
// "old" has the same source but stands before the last question, so it is no match even when the
// turn has no answer yet.
test('an event continues the first matching message of the current turn only', () => {
  const turn = [
    message('q2', 'user'),
    message('a', 'assistant', 'm1'),
    message('t', 'tool'),
    message('b', 'assistant', 'm1'),
  ]
  expect(findTurnAssistant([message('old', 'assistant', 'm1'), ...turn], 'm1').target?.id).toBe('a')
  expect(findTurnAssistant([message('old', 'assistant', 'm1'), message('q', 'user')], 'm1').target).toBeUndefined()
})
