/*
 * Runs the conversation viewport, the preview layout and the preview panel in a real browser page,
 * and drives them with clicks, keys, wheel events and fake answers to `fetch`. Calling a test's
 * `show` again brings new props to what is on the page, which is how text arrives or the
 * conversation changes. Files come in through `openPreview`, tools through the callback that the
 * layout hands to its children. Results are mostly awaited with `expect.poll` or `expect.element`,
 * because they appear some time after the call that causes them. What a test replaces is put back
 * when it finishes, and `endShow` runs after each one.
 */
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { showBeside } from './beside'
import { openPreview } from './controller'
import { useTaskHelperSidePanel } from './sidePanel'
import { ConversationViewport } from '../answers/viewport/ConversationViewport'
import { FilePreviewLayout } from './FilePreviewLayout'
import { FilePreviewPanel } from './FilePreviewPanel'
import { fakeHost } from '../shell/fakeSurroundings'
import { popups } from '../shell/popups'
import { endShow, showForTest } from '../shell/showForTest'
import type { ToolPreview } from './toolDetail/toolPreview'

afterEach(endShow)

test('a conversation follows what arrives until the reader scrolls up, and again from the bottom', async () => {
  const onFollowingChange = vi.fn()
  const show = (lines: number) =>
    showForTest(
      <div style={{ height: 200 }}>
        <ConversationViewport id="area" followKey="one" onFollowingChange={onFollowingChange}>
          <div style={{ height: lines * 20 }}>text</div>
        </ConversationViewport>
      </div>,
    )
  const distance = () => {
    // Without an area all three numbers are 0, and so is the distance. The wait for a height of
    // 1600 further down is what proves that the area is there.
    const { scrollHeight = 0, scrollTop = 0, clientHeight = 0 } = document.querySelector('#area') ?? {}
    return Math.round(scrollHeight - scrollTop - clientHeight)
  }
  const back = page.getByRole('button', { name: '回到底部' })
  show(50)
  await expect.poll(distance).toBe(0)
  show(80)
  // 80 lines of 20 pixels. Waiting for the new height first keeps the next check from passing on
  // the old layout, where the distance was 0 as well.
  await expect.poll(() => document.querySelector('#area')?.scrollHeight).toBe(1600)
  await expect.poll(distance).toBe(0)

  const area = document.querySelector('#area')!
  // An event made by a script scrolls nothing by itself, so the wheel only announces the reader's
  // wish and the next line does the moving.
  area.dispatchEvent(new WheelEvent('wheel', { deltaY: -100, bubbles: true }))
  area.scrollTop -= 100
  await expect.element(back).toBeVisible()
  show(100)
  // The bottom was at 1600 - 200 = 1400 and the reader went up to 1300. With 2000 pixels of text,
  // 2000 - 1300 - 200 = 500 are left below: the position held while the text grew.
  await expect.poll(distance).toBe(500)
  expect(onFollowingChange).toHaveBeenLastCalledWith(false)

  await back.click()
  await expect.poll(distance).toBe(0)
  await expect.element(back).not.toBeInTheDocument()
  expect(onFollowingChange).toHaveBeenLastCalledWith(true)
})

test('a reader who begins to scroll up is not carried back by what arrives', async () => {
  const show = (lines: number) =>
    showForTest(
      <div style={{ height: 200 }}>
        <ConversationViewport id="area">
          <div style={{ height: lines * 20 }}>text</div>
        </ConversationViewport>
      </div>,
    )
  const area = () => document.querySelector('#area')!
  const distance = () => Math.round(area().scrollHeight - area().scrollTop - area().clientHeight)
  show(50)
  // Until the area exists this gives null, which is not 0, so the poll goes on instead of failing
  // on a missing element.
  await expect.poll(() => document.querySelector('#area') && distance()).toBe(0)
  // the page moved by itself, and followed again
  area().scrollTop -= 100
  // Browsers send scroll events before they run the callbacks of a frame, so after this wait the
  // viewport has heard of the move.
  await new Promise(requestAnimationFrame)
  show(80)
  await expect.poll(() => area().scrollHeight).toBe(1600)
  await expect.poll(distance).toBe(0)
  await new Promise(requestAnimationFrame)

  // Only 10 pixels, far less than the 100 above, but this time with a wheel event: the reader's
  // hand decides, not the distance.
  area().dispatchEvent(new WheelEvent('wheel', { deltaY: -10, bubbles: true }))
  area().scrollTop -= 10
  await new Promise(requestAnimationFrame)
  show(100)
  await expect.poll(() => area().scrollHeight).toBe(2000)
  await new Promise(requestAnimationFrame)
  // 1390 was the position, and 2000 - 1390 - 200 = 410. It is read once, after a frame, and not
  // polled: whatever would carry the reader down has had its turn by then.
  expect(distance()).toBe(410)
})

/**
 * The heading in `detail` is Markdown; the next test looks for it as a real heading.
 */
const search: ToolPreview = {
  title: '联网搜索已完成',
  statusText: '执行完成',
  detail: '### 找到的网页',
  kind: 'search',
  isError: false,
  canOpen: true,
}

test('a file opens beside its conversation and gives the focus back when that changes', async () => {
  await page.viewport(1000, 700)
  const show = (conversation: string) =>
    showForTest(
      <FilePreviewLayout conversationKey={conversation}>
        {(openToolPreview) => (
          <>
            <button
              onClick={() => void openPreview({ name: '周报.txt', ext: 'TXT', previewUrl: 'data:text/plain,week' })}
            >
              文件
            </button>
            <button onClick={() => openToolPreview(search)}>工具</button>
          </>
        )}
      </FilePreviewLayout>,
    )
  const file = page.getByRole('region', { name: '文件预览：周报.txt' })
  const tool = page.getByRole('region', { name: '工具详情' })
  show('one')
  await page.getByRole('button', { name: '工具' }).click()
  await expect.element(tool.getByRole('heading', { name: '找到的网页' })).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(tool).not.toBeInTheDocument()
  await expect.element(page.getByRole('button', { name: '工具' })).toHaveFocus()
  // Enter presses the button only because the focus has come back to it, so the tool opens again
  // without a click.
  await userEvent.keyboard('{Enter}')
  await expect.element(tool).toBeVisible()
  // The arrow key moves the separator only while that has the focus.
  page.getByRole('separator').element().focus()
  await userEvent.keyboard('{ArrowLeft}')
  await expect.element(page.getByRole('separator')).toHaveAttribute('aria-valuenow', '48')
  show('two')
  await expect.element(tool).not.toBeInTheDocument()
  // Going back to the first conversation must not bring the tool back: the change closed it for
  // good.
  show('one')
  await expect.element(tool).not.toBeInTheDocument()

  await page.getByRole('button', { name: '文件' }).click()
  await expect.element(file.getByText('week')).toBeVisible()
  await expect.element(tool).not.toBeInTheDocument()
  await userEvent.keyboard('{Escape}')
  await expect.element(file).not.toBeInTheDocument()
  // Escape folds a file but does not end it: the store still calls it active. Only the change of
  // conversation below makes that false.
  expect(useTaskHelperSidePanel.getState()).toMatchObject({ active: true, collapsed: true })

  document.body.focus()
  show('two')
  await expect.element(file).not.toBeInTheDocument()
  await expect.poll(() => useTaskHelperSidePanel.getState().active).toBe(false)
  await expect.element(page.getByRole('button', { name: '文件' })).toHaveFocus()
})

test('a file that takes long to open ends when it is cancelled or another one is opened', async () => {
  const asked: { address: string; signal: AbortSignal }[] = []
  // The promise never settles, not even on an abort, so a request counts as open until its signal
  // says otherwise.
  const fetching = vi.spyOn(window, 'fetch').mockImplementation((address, options) => {
    asked.push({ address: address as string, signal: options!.signal! })
    return new Promise(() => {})
  })
  onTestFinished(() => fetching.mockRestore())
  const getOpening = () => asked.filter(({ signal }) => !signal.aborted).map(({ address }) => address)
  const open = (name: string) => openPreview({ name, ext: 'txt', downloadUrl: `https://files.test/${name}` })
  showForTest(<FilePreviewPanel />)
  await open('one.txt')
  await expect.poll(getOpening).toEqual(['https://files.test/one.txt'])
  await open('two.txt')
  await expect.poll(getOpening).toEqual(['https://files.test/two.txt'])
  await page.getByRole('button', { name: '取消' }).click()
  // An aborted signal stays aborted, so this can't be the first request: cancelling the second
  // file asked for the first one anew.
  await expect.poll(getOpening).toEqual(['https://files.test/one.txt'])
  await page.getByRole('button', { name: '取消' }).click()
  await expect.poll(getOpening).toEqual([])
})

test('a file that is opened again is as it is by now, and what failed is tried anew', async () => {
  // One answer for each request, in this order: a failure, a text, the same date and length again,
  // and then a new date and length.
  const answers = [
    new Response(null, { status: 404 }),
    new Response('first', { headers: { 'last-modified': 'Mon', 'content-length': '5' } }),
    new Response('never read', { headers: { 'last-modified': 'Mon', 'content-length': '5' } }),
    new Response('second', { headers: { 'last-modified': 'Tue', 'content-length': '6' } }),
  ]
  const fetching = vi.spyOn(window, 'fetch').mockImplementation(() => Promise.resolve(answers.shift()!))
  onTestFinished(() => fetching.mockRestore())
  const open = () => openPreview({ fileKey: 'k', name: '周报.txt', ext: 'txt', downloadUrl: 'https://files.test/a' })
  showForTest(<FilePreviewPanel />)
  await open()
  await expect.element(page.getByRole('heading', { name: '找不到这个文件' })).toBeVisible()
  await open()
  const text = page.getByText('first')
  await expect.element(text).toBeVisible()
  // The node itself is kept, since a text drawn anew would look the same.
  const element = text.element()
  await open()
  // One answer left means that the third request was made. Its date and length match, so the text
  // on the page stays, node and all.
  await expect.poll(() => answers.length).toBe(1)
  expect(text.element()).toBe(element)
  await open()
  await expect.element(page.getByText('second')).toBeVisible()
})

test('Escape closes what lies above a file before it folds the file', async () => {
  await page.viewport(1000, 700)
  showForTest(<FilePreviewLayout conversationKey="one">{() => '对话'}</FilePreviewLayout>)
  await openPreview({ name: '周报.txt', ext: 'txt', previewUrl: 'data:text/plain,week' })
  const file = page.getByRole('region', { name: '文件预览：周报.txt' })
  await expect.element(file.getByText('week')).toBeVisible()
  const dialog = popups.modal.confirm({ title: '删除？' })
  await expect.element(page.getByRole('dialog', { name: '删除？' })).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByRole('dialog', { name: '删除？' })).not.toBeInTheDocument()
  await expect.element(file).toBeVisible()
  // Takes away what may be left of the dialog, so that the second Escape meets the file alone.
  dialog.destroy()
  await userEvent.keyboard('{Escape}')
  await expect.element(file).not.toBeInTheDocument()
})

test('what lies beside a conversation waits there while the personal space is looked at', async () => {
  showForTest(
    <>
      <FilePreviewLayout conversationKey="space" place="space">
        {() => '空间'}
      </FilePreviewLayout>
      <FilePreviewLayout conversationKey="one">{() => '对话'}</FilePreviewLayout>
    </>,
  )
  // A locator that matches two elements fails, so this also shows that only one of the two layouts
  // takes it.
  showBeside({ name: '搜索结果', key: '1', element: '网页' })
  await expect.element(page.getByRole('region', { name: '搜索结果' })).toBeVisible()
})

test('the title bar keeps the tabs of files when the page is zoomed, whatever lies behind them', async () => {
  await page.viewport(1000, 700)
  fakeHost()
  showForTest(
    <>
      <FilePreviewLayout conversationKey="one">{() => '对话'}</FilePreviewLayout>
      <FilePreviewLayout conversationKey="space" place="space">
        {() => '空间'}
      </FilePreviewLayout>
    </>,
  )
  await openPreview({ name: '周报.txt', ext: 'txt', previewUrl: 'data:text/plain,week' })
  await expect.element(page.getByRole('region', { name: '文件预览：周报.txt' })).toBeVisible()
  // Watched only once the file is shown, so that the messages of its opening don't count.
  const send = vi.spyOn(window.pageChannel!, 'send')
  // Replacing the ratio sends no event, so the resize is sent by hand below.
  vi.stubGlobal('devicePixelRatio', devicePixelRatio * 1.2)
  onTestFinished(() => void vi.unstubAllGlobals())
  window.dispatchEvent(new Event('resize'))
  // The whole list is compared: one message with the file's name, and none from the layout of the
  // space, though that is mounted later.
  await expect
    .poll(() => send.mock.calls)
    .toEqual([['workbench:preview', expect.objectContaining({ fileName: '周报.txt' })]])
})
