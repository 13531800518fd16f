/*
 * Runs `KeptTexts` against a fake host and reads what it tells on `typed:keep`. Loading happens
 * once, in `beforeAll`, so the tests share the module's waiting texts, last-sent texts and rooms.
 * The first test therefore has to see the message that loading sent, and the others use rooms of
 * their own.
 */
import { afterEach, beforeAll, expect, test, vi } from 'vitest'
import { fakeHost } from '../fakeSurroundings'
import { KeptTexts, loadKeptTexts } from './textsAcrossReloads'

let host: ReturnType<typeof fakeHost>
/** What is new in each text of the last message. */
const kept = (): string[] | undefined => host.heard('typed:keep')?.[0].texts.map(({ change }) => change[0]!.middle)

beforeAll(async () => {
  host = fakeHost({ 'typed:take': () => [{ room: 'chat', place: 'other/', text: '别人的' }] })
  localStorage.setItem('typed/chat', '[["me/","旧版本的"]]')
  await loadKeptTexts()
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('what an earlier version has kept moves to the host, and what nobody takes stays there', () => {
  expect(kept()).toEqual(['别人的', '旧版本的'])
  expect(localStorage.getItem('typed/chat')).toBeNull()
  const chat = new KeptTexts('chat', () => [])
  expect(chat.take('me/')).toEqual(['旧版本的'])
  chat.write()
  // Only `other/` is left, at index 0, where the last message had the same text: its 3 characters
  // are all unchanged head.
  expect(host.heard('typed:keep')[0].texts).toEqual([{ place: 'other/', change: [{ head: 3, tail: 0, middle: '' }] }])
})

test('who types without a pause has the text kept every second, and not at every key', async () => {
  vi.useFakeTimers()
  let text = ''
  const read = vi.fn((): [string, string][] => [['me/', text]])
  const work = new KeptTexts('work', read)
  // Keys fall at 0, 300, 600 and 900 ms, and the first one's timer fires at 1000 with four
  // characters. The fifth key, at 1200, starts the next timer, due at 2200.
  for (const key of '一二三四五六七') {
    text += key
    work.writeSoon()
    await vi.advanceTimersByTimeAsync(300)
  }
  expect(kept()).toEqual(['一二三四'])
  await vi.advanceTimersByTimeAsync(300)
  expect(kept()).toEqual(['五六七'])
  expect(read).toHaveBeenCalledTimes(2)
})

test('a room that fails costs the others nothing when the page is closed', () => {
  const reported = vi.spyOn(window, 'reportError').mockImplementation(() => {})
  // Registered before `notes`, so `writeAll` meets this error first.
  new KeptTexts('broken', () => {
    throw new Error('gone')
  }).writeSoon()
  new KeptTexts('notes', () => [['me/1', '写到一半']]).writeSoon()
  host.push('typed:write')
  expect(kept()).toEqual(['写到一半'])
  expect(host.heard('typed:written')).toEqual([])
  expect(reported).toHaveBeenCalled()
})
