/*
 * Checks that the problem mode is remembered per conversation, and that two module instances
 * sharing one storage don't undo each other's choices. Both tests work on jotai's default store,
 * which serviceType reads as well, and use different conversation ids so that marks left by the
 * first don't decide the second.
 */
import { getDefaultStore } from 'jotai'
import { expect, test } from 'vitest'
import { adoptConversation, currentChatId } from '../../../conversationList'
import { solvePromblemModeAtom } from './serviceType'

const { get, set } = getDefaultStore()

/**
 * Opens the conversation before reading, and leaves it open: later writes go to the conversation
 * named last.
 */
const modeIn = (chatId: number | '') => {
  set(currentChatId, chatId)
  return get(solvePromblemModeAtom)
}

test('each conversation keeps whether problems are solved or marked there', () => {
  expect(modeIn(1)).toBe('answer_question')
  set(solvePromblemModeAtom, 'mark_homework')
  expect(modeIn(2)).toBe('answer_question')
  // a new one begins with what was chosen last
  expect(modeIn('')).toBe('mark_homework')
  // The new conversation becomes 3 and must take over the mode shown while it had no id.
  adoptConversation(3)
  expect(get(solvePromblemModeAtom)).toBe('mark_homework')
  // Unmarks 3 and the next new conversation, but not 1, which therefore still marks homework
  // below.
  set(solvePromblemModeAtom, 'answer_question')
  expect([modeIn(1), modeIn(3), modeIn('')]).toEqual(['mark_homework', 'answer_question', 'answer_question'])
})

test('what is chosen on another desk stays, and the other way round', async () => {
  // its own module, the same storage
  const address = './serviceType.ts?other'
  // The query makes the module load a second time, with its own marks and choice counter.
  const other = (await import(/* @vite-ignore */ address)) as typeof import('./serviceType')
  set(currentChatId, 5)
  set(other.solvePromblemModeAtom, 'mark_homework')
  set(currentChatId, 6)
  set(solvePromblemModeAtom, 'mark_homework')
  // Conversation 5 was marked by the other instance, so writing 6 here must not overwrite it. The
  // last element is read while 6 is open, because modeIn(6) ran just before.
  expect([modeIn(5), modeIn(6), get(other.solvePromblemModeAtom)]).toEqual(Array(3).fill('mark_homework'))
})
