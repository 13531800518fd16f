import { expect, test } from 'vitest'
import { placeOf } from '../../conversationList'
import { draftOf } from './drafts'

test('a question that an older version kept comes back as far as it can be read', () => {
  sessionStorage.setItem('typed/chat', JSON.stringify([[placeOf('7'), '{"text":"写到一半","files":"?"}']]))
  expect(draftOf('7').now.text).toBe('写到一半')
})
