import { afterEach, expect, test, vi } from 'vitest'
import { keepTextsForReload, textsBeforeReload } from './textsAcrossReloads'

afterEach(() => {
  sessionStorage.clear()
  localStorage.clear()
  vi.restoreAllMocks()
})

test('a text that no storage takes costs none of the others, nor does a room that fails', () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const reported = vi.spyOn(window, 'reportError').mockImplementation(() => {})
  const long = '长'.repeat(6_000_000)
  const ends = [
    keepTextsForReload('broken', () => {
      throw new Error('gone')
    }),
    keepTextsForReload('articles', () => [
      ['long', long],
      ['short', '短文'],
    ]),
    keepTextsForReload('chat', () => [['1', '写到一半']]),
  ]
  window.dispatchEvent(new Event('pagehide'))
  for (const storage of [sessionStorage, localStorage]) {
    expect(JSON.parse(storage.getItem('typed/articles')!)).toEqual([['short', '短文']])
    expect(JSON.parse(storage.getItem('typed/chat')!)).toEqual([['1', '写到一半']])
  }
  expect([...textsBeforeReload('chat')]).toEqual([['1', '写到一半']])
  expect(reported).toHaveBeenCalled()
  for (const end of ends) end()
})

test('a text waits for a later start when its room is not shown in this one', () => {
  location.hash = '#/desk'
  localStorage.setItem('typed/later', '[["1","写到一半"]]')
  expect([...textsBeforeReload('later')]).toEqual([['1', '写到一半']])
  window.dispatchEvent(new Event('pagehide'))
  sessionStorage.clear() // as with the end of the application
  expect([...textsBeforeReload('later')]).toEqual([['1', '写到一半']])
  location.hash = ''
})
