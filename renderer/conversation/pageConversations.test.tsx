/*
 * Checks that marking one conversation leaves others unmarked, that an empty id is never marked,
 * and that unparsable stored text counts as empty.
 */
import { expect, test } from 'vitest'
import { isAboutPages, markAboutPages } from './pageConversations'

test('a conversation about pages is known as one, also when the entry was damaged', () => {
  localStorage.setItem('conversations-about-pages', '{"no list"')
  expect(isAboutPages('1')).toBe(false)
  markAboutPages('1')
  markAboutPages('')
  expect([isAboutPages('1'), isAboutPages('2'), isAboutPages('')]).toEqual([true, false, false])
})
