import { expect, onTestFinished, test } from 'vitest'
import { adoptConversation, placeOf, startNewConversation, taskConversations } from '../../conversationList'
import { draftOf } from './drafts'

test('a question that an older version kept comes back as far as it can be read', () => {
  sessionStorage.setItem('typed/chat', JSON.stringify([[placeOf('7'), '{"text":"写到一半","files":"?"}']]))
  expect(draftOf('7').now.text).toBe('写到一半')
})

test('what was typed into a new chat goes with that one, not with a task that begins before', () => {
  onTestFinished(() => localStorage.clear()) // other tests have conversations with the same ids
  startNewConversation()
  draftOf('').setText('写到一半')
  taskConversations.mark(8)
  adoptConversation(8)
  expect(draftOf('').now.text).toBe('写到一半')
  startNewConversation()
  adoptConversation(9)
  expect([draftOf('').now.text, draftOf(9).now.text]).toEqual(['', '写到一半'])
})
