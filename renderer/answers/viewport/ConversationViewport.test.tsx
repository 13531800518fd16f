/*
 * Runs the viewport in a real browser, since following depends on layout, scroll events and focus.
 * Each test renders content of a known height into a 200 pixel box, changes it by showing it
 * again, and reads the scroll position.
 */
import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { setAutoScroll } from '../../markdown'
import { endShow, showForTest } from '../../shell/showForTest'
import { SmoothFold } from '../process/SmoothFold'
import { ConversationViewport } from './ConversationViewport'

afterEach(endShow)

/**
 * Each line counts 20 pixels: 50 lines make 1000 and overflow the box, 5 make 100 and fit.
 */
const Lines = ({ count }: { count: number }) => <p style={{ height: count * 20, margin: 0 }}>{count}</p>

const showTask = (lines: number) =>
  showForTest(
    <div key="task" style={{ height: 200 }}>
      <ConversationViewport id="task">
        <Lines count={lines} />
      </ConversationViewport>
    </div>,
  )

test('a task follows its end, though the chat before it was left in its middle', async () => {
  showForTest(
    <div key="chat" style={{ height: 200 }}>
      <ConversationViewport onFollowingChange={setAutoScroll}>
        <Lines count={50} />
      </ConversationViewport>
    </div>,
  )
  // Wheeling up ends the following, which reports false through onFollowingChange.
  await userEvent.wheel(page.getByText('50'), { delta: { y: -300 } })
  await expect.element(page.getByRole('button', { name: '回到底部' })).toBeVisible()

  // The other key unmounts the chat, whose cleanup reports true again.
  showTask(5)
  await expect.element(page.getByText('5', { exact: true })).toBeVisible()
  showTask(70)
  await expect.element(page.getByText('70')).toBeVisible()
  const area = document.querySelector('#task')!
  // A difference below 2 leaves room for fractional scroll positions.
  await expect.poll(() => area.scrollHeight - area.clientHeight - area.scrollTop).toBeLessThan(2)
})

test('a control further up that gets the focus stays in sight while the end grows', async () => {
  const show = (lines: number) =>
    showForTest(
      <div style={{ height: 200 }}>
        <ConversationViewport id="chat">
          <button type="button">older</button>
          <Lines count={lines} />
        </ConversationViewport>
      </div>,
    )
  show(50)
  const area = () => document.querySelector('#chat')!
  // Waits for the first jump to the end, so that Tab really leads far up.
  await expect.poll(() => area().scrollTop).toBeGreaterThan(500)
  await userEvent.tab()
  await expect.element(page.getByRole('button', { name: 'older' })).toHaveFocus()
  await expect.element(page.getByRole('button', { name: '回到底部' })).toBeVisible()
  show(70)
  await expect.element(page.getByText('70')).toBeInTheDocument()
  // Staying put can't be polled for, as it would pass at once; two frames give an unwanted jump
  // time to happen.
  await new Promise(requestAnimationFrame)
  await new Promise(requestAnimationFrame)
  expect(area().scrollTop).toBe(0)
})

test('the end is followed on when thoughts above it fold', async () => {
  const show = (folded: boolean, answer: number) =>
    showForTest(
      <div style={{ height: 200 }}>
        <ConversationViewport id="chat">
          <Lines count={30} />
          <SmoothFold folded={folded}>{!folded && <Lines count={20} />}</SmoothFold>
          <Lines count={answer} />
        </ConversationViewport>
      </div>,
    )
  show(false, 1)
  const area = () => document.querySelector('#chat')!
  await expect.poll(() => area().scrollTop).toBeGreaterThan(500)
  show(true, 1)
  // Folding takes 400 of 1020 pixels away, so the browser itself moves the scroll position back.
  // The wait lets the fold finish before the answer grows.
  await expect.poll(() => area().scrollHeight).toBeLessThan(700)
  show(true, 40)
  await expect.element(page.getByText('40')).toBeInTheDocument()
  // The content is now about 1400 pixels high, so following means a scrollTop near 1200.
  await expect.poll(() => area().scrollHeight - area().clientHeight - area().scrollTop).toBeLessThan(2)
})
