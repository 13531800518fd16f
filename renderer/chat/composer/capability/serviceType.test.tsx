import { getDefaultStore } from 'jotai'
import { expect, test } from 'vitest'
import { adoptConversation, currentChatId } from '../../../conversationList'
import { readEntry } from '../../../shell/state/storedEntry'
import { solvePromblemModeAtom } from './serviceType'

const { get, set } = getDefaultStore()

test('each conversation keeps whether problems are solved or marked there', () => {
  const modeIn = (chatId: number | '') => {
    set(currentChatId, chatId)
    return get(solvePromblemModeAtom)
  }
  expect(modeIn(1)).toBe('answer_question')
  set(solvePromblemModeAtom, 'mark_homework')
  expect(modeIn(2)).toBe('answer_question')
  // a new one begins with what was chosen last
  expect(modeIn('')).toBe('mark_homework')
  adoptConversation(3)
  expect(get(solvePromblemModeAtom)).toBe('mark_homework')
  set(solvePromblemModeAtom, 'answer_question')
  expect([modeIn(1), modeIn(3), modeIn('')]).toEqual(['mark_homework', 'answer_question', 'answer_question'])

  expect(readEntry()).toMatchObject({ markingConversations: ['1'] })
})
