import { EventEmitter } from 'node:events'
import type { WebContents } from 'electron'
import { expect, test, vi } from 'vitest'
import { resetAnswerFlags, setAnswerFlag } from './answerFlags'
import { mainStore } from './mainStore'

vi.mock('electron', () => ({ app: { getPath: () => '/dev/null' } }))
vi.mock('../log/logger')

test.each(['did-navigate', 'render-process-gone', 'destroyed'])(
  'while two desks answer, the end of one by "%s" leaves the other answering',
  (event) => {
    resetAnswerFlags()
    const [one, other] = [new EventEmitter() as WebContents, new EventEmitter() as WebContents]
    const isAnswering = () => [mainStore.get('is-answer-loading'), mainStore.get('is-answer-complete')]
    for (const desk of [one, other]) {
      setAnswerFlag(desk, 'is-answer-loading', true)
      setAnswerFlag(desk, 'is-answer-complete', false)
    }
    one.emit(event)
    expect(isAnswering()).toEqual([true, false])
    other.emit(event)
    expect(isAnswering()).toEqual([false, true])
  },
)
