/*
 * Draws answers in a real browser and does what a user would: copy code, quote a passage, report a
 * failed run, load a picture again. Each test renders into a fresh box and polls for the result,
 * since the drawing isn't there as soon as render returns. Atoms and stores outlive a test, which
 * is why answerLoad and isAiMode are set back.
 */
import { getDefaultStore } from 'jotai'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { answerLoad } from '../conversationList/state'
import { fakeHost, fakeService } from '../shell/fakeSurroundings'
import { useAiCharacterStore } from '../conversationList/agents'
import '../shell/theme/tokens.css'
import { copyText } from './copyText'
import { MarkdownAnswer, type MarkdownAnswerProps } from './MarkdownAnswer'
import { useQuoteStore } from './quote/quoteStore'

let root: Root
let box: HTMLElement
beforeEach(() => {
  box = document.body.appendChild(document.createElement('div'))
  box.style.padding = '60px'
  root = createRoot(box)
})
afterEach(() => {
  // Unmounting runs the cleanups of the components, which removing the box alone would not.
  root.unmount()
  box.remove()
})

/**
 * The answer is finished unless more says otherwise. A second call in one test updates the mounted
 * answer with new props and keeps its state.
 */
const show = (mdText: string, more: Partial<MarkdownAnswerProps> = {}): void =>
  root.render(<MarkdownAnswer mdText={mdText} isAnswerComplete {...more} />)

/** What the system's clipboard holds now. */
async function pasted(): Promise<string> {
  // A paste into a real field reads the clipboard as a user would; the field goes away with the
  // box.
  const field = box.appendChild(document.createElement('textarea'))
  field.focus()
  await userEvent.paste()
  return field.value
}

test('of many answers the clicked one copies its code, once, and leaves the focus alone', async () => {
  // With three answers mounted, a handler that ran once for each of them would copy three times.
  root.render(
    ['one', 'two', 'three'].map((code) => (
      <MarkdownAnswer key={code} mdText={`\`\`\`js\nlet ${code}\nend\n\`\`\``} isAnswerComplete />
    )),
  )
  const copy = vi.spyOn(document, 'execCommand')
  // Counting starts at 0, so this is the label of the second answer, whose code is "let two".
  const label = page.getByText('复制代码').nth(1)
  await label.click()
  expect(copy).toHaveBeenCalledTimes(1)
  await expect.element(page.getByText('复制成功，内容由BranticOndrelAI生成')).toBeVisible()
  expect(await pasted()).toBe('let two\nend')

  // execCommand reports a refused copy by returning false, so the same click now has to lead to
  // the failure message.
  copy.mockReturnValue(false)
  await label.click()
  await expect.element(page.getByText('复制失败，请重试')).toBeVisible()
  copy.mockRestore()
})

test('an answer is copied without its plugin blocks of one line', async () => {
  // The first metadata block holds one line and goes together with its fences; the second holds
  // two, { and }, and stays. The copy runs in a real click because browsers tie clipboard access
  // to a user's action.
  box.onclick = () => copyText({ text: 'a\n```metadata\n{}\n```\nb\n```metadata\n{\n}\n```\n', successText: '好' })
  await userEvent.click(box)
  await expect.element(page.getByText('好', { exact: true })).toBeVisible()
  expect(await pasted()).toBe('a\nb\n```metadata\n{\n}\n```\n')
})

function select(text: Node): void {
  // The events must bubble: they are sent to the parent of the node, while React listens further
  // up.
  const press = (type: string): unknown =>
    text.parentElement?.dispatchEvent(new MouseEvent(type, { bubbles: true, clientY: type === 'mouseup' ? 1 : 0 }))
  press('mousedown')
  getSelection()?.selectAllChildren(text)
  press('mouseup')
}

test('a selected passage of a finished answer goes into the next question', async () => {
  const button = page.getByRole('button', { name: '引用' })
  const paragraph = async (): Promise<Element> => {
    // Waits for the drawing, which adds the paragraph only some time after render.
    await expect.poll(() => box.querySelector('p')).not.toBeNull()
    return box.querySelector('p')!
  }
  show('some $10^8$ words', { isAnswerComplete: false })
  select(await paragraph())
  await expect.element(button).not.toBeInTheDocument()

  show('some words')
  getDefaultStore().set(answerLoad, true)
  select(await paragraph())
  await expect.element(button).not.toBeInTheDocument()
  // The passage selected while an answer was loading is kept, so the button appears without a new
  // selection.
  getDefaultStore().set(answerLoad, false)
  await button.click()
  expect(useQuoteStore.getState().quoteContent).toBe('some $10^8$ words')
  await expect.element(button).not.toBeInTheDocument()
})

test('a failed plugin run shows nothing of the answer and can be reported', async () => {
  const report = vi.fn()
  fakeService({ '/errorFeedback': report })
  // The failed run replaces the whole drawing, so the word before the JSON must vanish too.
  show('text {"key":42009}', { logId: 'log' })
  await page.getByRole('button', { name: '点击这里' }).click()
  await expect.element(page.getByText('已向开发者反馈')).toBeVisible()
  expect(report).toHaveBeenCalledWith({ logId: 'log' })
  expect(box.textContent).not.toContain('text')
})

test('the finished HTML is handed on with the ids of its chapters', async () => {
  const setDom = vi.fn()
  show('# 3.2 结论\n# 十二、总结\n# 概述', { setDom, currentIndex: 4 })
  await expect.poll(() => setDom.mock.lastCall?.[1]).toBe(4)
  const ids = Array.from(box.querySelectorAll('h1'), ({ id }) => id)
  // The dot of 3.2 is dropped and 十二 becomes 12. 概述 has no number and gets 2, its place counted
  // from 0.
  expect(ids).toEqual(['heading-32-结论', 'heading-12-总结', 'heading-2-概述'])
  expect(setDom.mock.lastCall?.[0]).toBe(box.querySelector('.result-inner')?.innerHTML)
})

test('the host learns once whether texts can be quoted, and at every change', async () => {
  fakeHost()
  const setStoreValue = vi.fn(async () => {})
  // Put in place before the render, so that the first report is caught as well.
  window.pageChannel!.setStoreValue = setStoreValue
  root.render([1, 2, 3].map((key) => <MarkdownAnswer key={key} mdText="a" />))
  await expect.poll(() => setStoreValue.mock.calls).toEqual([['sendQuote', true]])
  useAiCharacterStore.setState({ isAiMode: true })
  // The first report is set aside; three mounted answers must again make one report of the change,
  // not three.
  await expect.poll(() => setStoreValue.mock.calls.slice(1)).toEqual([['sendQuote', false]])
  useAiCharacterStore.setState({ isAiMode: false })
})

test('a picture that does not load says so, and can be tried again', async () => {
  // The data is no valid picture, so loading fails without any network.
  root.render(<MarkdownAnswer mdText="![](data:image/png;base64,AAAA)" isAnswerComplete />)
  const place = page.getByRole('button', { name: '图片没能打开，点击重试' })
  await expect.element(place).toBeVisible()
  const first = place.element()
  await place.click()
  // A different element shows that the click started a new attempt; the notice then returns
  // because that one fails too.
  await expect.poll(() => place.query()).not.toBe(first)
  await expect.element(place).toBeVisible()
})
