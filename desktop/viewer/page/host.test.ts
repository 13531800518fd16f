/*
 * Checks in which order `tell` and `tellLater` let messages leave, under fake timers and with a
 * `fetch` that notes the type of a message, or the key of a key message. The queue in `./host`
 * outlives a single test, so one that left something waiting would disturb the next; only the list
 * of what has left is emptied between them.
 */
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import type { PersonMessage } from '../messages'
import { tell, tellLater } from './host'

const PATIENCE = 1000
const UPLOAD = 3000
/** What has left, shortly. */
const left: string[] = []

vi.useFakeTimers()
vi.stubGlobal('location', { pathname: '/viewer' })
vi.stubGlobal('fetch', async (_address: string, { body }: { body: string }) => {
  for (const message of JSON.parse(body) as PersonMessage[])
    left.push(message.type === 'key' ? message.event.key! : message.type)
})
beforeEach(() => void (left.length = 0))
afterAll(() => vi.unstubAllGlobals())

const key = (key: string, event = {}): PersonMessage => ({
  type: 'key',
  event: { type: 'keyDown', key, ...(key.length === 1 && { text: key }), ...event },
})
const press: PersonMessage = { type: 'mouse', page: 1, event: { type: 'mousePressed', x: 1, y: 1 } }
const move: PersonMessage = { type: 'mouse', page: 1, event: { type: 'mouseMoved', x: 1, y: 1 } }
const upload = (): Promise<PersonMessage> =>
  new Promise((resolve) =>
    setTimeout(resolve, UPLOAD, { type: 'paste', lastCopy: 0, text: '', html: '', picture: 'image.png', files: [] }),
  )

// The number tells how many messages leave before the paste. In the shortcut's row `a` and Control
// go, then the second `a` has modifiers and no text, which stops it and the `b` behind it: 2.
test.each([
  ['letters', [key('v', { type: 'keyUp' }), key('Shift'), key('A'), move, key('b')], 5],
  ['nothing that may send them', [key('a'), key('Enter', { text: '\r' }), key('b')], 1],
  ['no press', [key('a'), press, key('b')], 1],
  ['no shortcut', [key('a'), key('Control'), key('a', { text: undefined, modifiers: 2 }), key('b')], 2],
  ['nothing that moves the cursor', [key('a'), key('Backspace'), key('b')], 1],
])('%s may overtake a picture that takes long', async (_what, messages, count) => {
  void tellLater(upload(), PATIENCE)
  for (const message of messages) tell(message)
  await vi.advanceTimersByTimeAsync(PATIENCE - 1)
  expect(left).toEqual([])
  await vi.advanceTimersByTimeAsync(1)
  expect(left).toHaveLength(count)
  await vi.advanceTimersByTimeAsync(UPLOAD)
  expect(left.indexOf('paste')).toBe(count)
  expect(left).toHaveLength(messages.length + 1)
})

// `ni` overtakes the late picture and begins a word, so the picture waits although it is there,
// until the finished text has left.
test('a picture comes between words of an input method', async () => {
  void tellLater(upload(), PATIENCE)
  await vi.advanceTimersByTimeAsync(PATIENCE)
  tell({ type: 'compose', text: 'ni' })
  await vi.advanceTimersByTimeAsync(UPLOAD)
  expect(left).toEqual(['compose'])
  tell({ type: 'text', text: '你' })
  await vi.advanceTimersByTimeAsync(0)
  expect(left).toEqual(['compose', 'text', 'paste'])
})

// The failure drops the Enter told while the picture was pending; the one pressed afterwards
// leaves.
test('a picture that fails holds nothing up, but the question that was to have it stays', async () => {
  const failed = tellLater(Promise.reject(new Error('Disk full')))
  for (const name of ['a', 'Enter', 'b']) tell(key(name))
  await expect(failed).rejects.toThrow('Disk full')
  tell(key('Enter'))
  await vi.advanceTimersByTimeAsync(0)
  expect(left).toEqual(['a', 'b', 'Enter'])
})
