/*
 * Checks that a late result reaches the conversation it was meant for. `conversationAtom` drops it
 * once conversation 7 is no longer open, while `keptAtom` has it ready on return.
 */
import { getDefaultStore } from 'jotai'
import { expect, test, vi } from 'vitest'
import { keptAtom } from './keptAtom'
import { adoptConversation, conversationAtom, startNewConversation, stayHere } from './openConversation'
import { currentChatId } from './state'

const { get, set } = getDefaultStore()

// `adoptConversation` looks through the marked tasks, which read this storage; null counts as an
// empty list.
vi.stubGlobal('localStorage', { getItem: () => null })

test('what comes late is stored for the conversation in which it began', () => {
  const [reset, kept] = [conversationAtom(''), keptAtom('')]
  startNewConversation()
  const isStillHere = stayHere()
  adoptConversation(7)
  expect(isStillHere()).toBe(true)
  for (const atom of [reset, kept]) atom.setIn('7', 'for 7')
  expect([get(reset), get(kept)]).toEqual(['for 7', 'for 7'])

  startNewConversation()
  expect(isStillHere()).toBe(false)
  for (const atom of [reset, kept]) atom.setIn(7, (value) => `${value}, late`)
  expect([get(reset), get(kept)]).toEqual(['', ''])
  // Set directly, so no change listener runs: the id alone brings the kept value back.
  set(currentChatId, 7)
  expect(get(kept)).toBe('for 7, late')
})
