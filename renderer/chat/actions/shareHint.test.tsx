/*
 * Checks that the hint about sharing gives way to an open dialog, by stepping a replaced clock
 * past the hint's waits of 500 milliseconds.
 */
import { Modal } from 'antd'
import { useState } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { ChatAnswerRecord } from '../../conversation'
import { endShow, showForTest } from '../../shell/showForTest'
import { KeepButton } from './KeepButton'
import { countSuccess } from './shareHint'

afterEach(() => {
  vi.useRealTimers()
  endShow()
})

function Answer() {
  const [isOpen, setOpen] = useState(true)
  return (
    <>
      <KeepButton answer={{ sid: '7' } as ChatAnswerRecord} text="回答" />
      <Modal open={isOpen} onCancel={() => setOpen(false)} />
    </>
  )
}

test('the hint beside the second answer waits until the dialog is closed, for which Escape is meant', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  showForTest(<Answer />)
  await expect.element(page.getByRole('dialog')).toBeVisible()
  // The first call only stores the count 1; the second reaches 2 and starts the wait.
  for (let answer = 0; answer < 2; answer++) countSuccess('7')
  // At 500 the dialog is still open, so the hint waits anew instead of showing.
  vi.advanceTimersByTime(600)
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  // Closing the dialog doesn't bring the hint by itself: the second wait ends only when the clock
  // is moved once more.
  expect(page.getByText('回答还不错').query()).toBeNull()
  vi.advanceTimersByTime(600)
  await expect.element(page.getByText('回答还不错')).toBeVisible()
})
