/*
 * Checks, against a faked service, when a conversation left without a question is handed out again
 * and when it shows up in the list.
 */
import { getDefaultStore } from 'jotai'
import { afterEach, expect, test, vi } from 'vitest'
import { fakeHost, fakeService } from '../shell/fakeSurroundings'
import { refreshConversations } from './conversationLists'
import { createConversation } from './createConversation'
import { keepSpare } from './spareConversation'
import { dialogListAtom } from './state'

const { set } = getDefaultStore()
const entry = { id: 8, name: '新对话', createTime: '', updateTime: '1' }
// The default store outlives each test, so the list is emptied for the next one.
afterEach(() => set(dialogListAtom, []))

test.each([
  ['is the next new one', {}, entry, 8],
  ['stays alone once another tab has asked in it', {}, { ...entry, name: '黄山怎么玩', updateTime: '2' }, 9],
  ['is none for an agent', { botId: 3 }, entry, 9],
])('a conversation that was left without a question %s', async (_what, companion, later, expected) => {
  fakeHost()
  const create = vi.fn(() => ({ id: 9 }))
  // Only the faked creation answers 9, so an id of 8 proves that the spare was used. With a botId
  // the spare isn't even asked for.
  fakeService({ '/create-chat-list': create, '/chat-list': () => [later] })
  set(dialogListAtom, [entry])
  keepSpare(8)
  // nor is it listed, unless there is something in it
  expect(await refreshConversations({ changed: true })).toEqual(later === entry ? [] : [later])
  expect((await createConversation(companion)).id).toBe(expected)
})
