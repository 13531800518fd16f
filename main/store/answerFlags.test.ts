/*
 * Lets two bare event emitters stand in for pages that hold the same answer flags, and reads the
 * outcome from the main store. The flags must stay busy when the first page ends, and come to rest
 * with the last one.
 */
import { EventEmitter } from 'node:events'
import type { WebContents } from 'electron'
import { expect, test, vi } from 'vitest'
import { resetAnswerFlags, setAnswerFlag } from './answerFlags'
import { mainStore } from './mainStore'

// The main store asks for its folder while it is being imported. Under a POSIX /dev/null no file
// can be made, so the flags live in memory only.
vi.mock('electron', () => ({ app: { getPath: () => '/dev/null' } }))
vi.mock('../log/logger')

const keys = ['is-answer-loading', 'is-answer-complete', 'ppt-gen-process']
test.each(['did-navigate', 'render-process-gone', 'destroyed'])(
  'while two desks answer, the end of one by "%s" leaves the other answering',
  (event) => {
    resetAnswerFlags()
    const [one, other] = [new EventEmitter() as WebContents, new EventEmitter() as WebContents]
    const isAnswering = () => keys.map((key) => mainStore.get(key))
    const busy = [true, false, 'outline']
    for (const desk of [one, other]) keys.forEach((key, index) => setAnswerFlag(desk, key, busy[index]))
    one.emit(event)
    expect(isAnswering()).toEqual(busy)
    other.emit(event)
    expect(isAnswering()).toEqual([false, true, undefined])
  },
)
