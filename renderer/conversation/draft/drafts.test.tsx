/*
 * Follows a draft through the moments when it could get lost: a reload, a question that is given
 * back, and a new conversation that gets its id. Drafts are kept by conversation for the whole
 * module, so the tests use different ids.
 */
import { expect, onTestFinished, test } from 'vitest'
import { adoptConversation, placeOf, startNewConversation, taskConversations } from '../../conversationList'
import { fakeHost } from '../../shell/fakeSurroundings'
import { loadKeptTexts } from '../../shell/state/textsAcrossReloads'
import { draftOf } from './drafts'

test('a question that an older version kept comes back as far as it can be read', async () => {
  fakeHost({ 'typed:take': () => [] })
  localStorage.setItem('typed/chat', JSON.stringify([[placeOf('7'), '{"text":"写到一半","files":"?"}']]))
  // Has to come before draftOf, which takes the kept text only when it first creates the draft.
  // The text is received before files and pictures are read, so it stays although those can't be.
  await loadKeptTexts()
  expect(draftOf('7').now.text).toBe('写到一半')
})

test('a question that is given back keeps its pictures', () => {
  const draft = draftOf('6')
  draft.setText('这是什么')
  draft.pictures.put([{ name: '猫.png', stored: 'https://files.test/cat.png', status: 'ready' }])
  const { question, giveBack } = draft.take()
  expect(draft.isBlank).toBe(true)
  giveBack()
  expect(question.pictures?.fileUrl).toBe('https://files.test/cat.png')
  expect(draft.take().question).toMatchObject({ text: '这是什么', pictures: question.pictures })
})

test('what was typed into a new chat goes with that one, not with a task that begins before', () => {
  onTestFinished(() => localStorage.clear()) // other tests have conversations with the same ids
  startNewConversation()
  draftOf('').setText('写到一半')
  // Marked before the adoption, so that id 8 doesn't carry the unsent text away; the unmarked 9
  // does.
  taskConversations.mark(8)
  adoptConversation(8)
  expect(draftOf('').now.text).toBe('写到一半')
  startNewConversation()
  adoptConversation(9)
  expect([draftOf('').now.text, draftOf(9).now.text]).toEqual(['', '写到一半'])
})
