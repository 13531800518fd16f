/*
 * Checks the whole way of an answer from a copy button to a document: the button is pressed, the
 * copied data is caught, pasted into a real editor and written out as Markdown again. The result
 * must equal the source to the letter, for the plain button and for that of the article card.
 */
import { Editor } from '@tiptap/core'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { copyText } from '../../../markdown'
import { showForTest } from '../../../shell/showForTest'
import { createEditorExtensions } from '../../document/extensions'
import { editorJsonToMarkdown } from '../../document/formats'
import { ArticleCard } from './ArticleMessage'

/**
 * Raw, so that the backslashes of the formula survive. Fences are written with tildes and swapped
 * at the end, because a backtick would close the template. The list starts at 3 to show that its
 * first number is kept.
 */
const ANSWER = String.raw`## 面积

半径为 **3** 时，面积是 $\frac{1}{2}\pi r^2$。

| 名称 | 数量 |
| --- | --- |
| 甲 | 1 |

3. 先量
4. 再算

~~~python
if a:
    b()
~~~

完`.replaceAll('~~~', '```')

const article = { title: '题目', content: ANSWER, isGenerating: false }
/**
 * The keys serve as test names and as the names by which the buttons are found.
 */
const BUTTONS = {
  复制: <button onClick={() => copyText({ text: ANSWER })}>复制</button>,
  复制全文: (
    <ArticleCard
      onFileIdChange={() => {}}
      message={{
        id: 'a',
        role: 'assistant',
        type: 'article',
        status: 'complete',
        timestamp: new Date(),
        content: { article },
        metadata: {},
      }}
    />
  ),
}

test.each(Object.entries(BUTTONS))(
  '%s: an answer arrives in a document with all that it is made of',
  async (name, button) => {
    const clipboardData = new DataTransfer()
    // the system's clipboard is shared with the tests of other files
    vi.spyOn(document, 'execCommand').mockImplementation(
      () => !document.dispatchEvent(new ClipboardEvent('copy', { clipboardData, cancelable: true })),
    )
    onTestFinished(() => void vi.restoreAllMocks())
    showForTest(button)
    // Exact, because the shorter name is contained in the longer one.
    await page.getByRole('button', { name, exact: true }).click()
    await expect.poll(() => clipboardData.getData('text/plain')).toBe(ANSWER)

    // most programs don't read Markdown
    clipboardData.clearData('text/plain')
    // The Markdown has just been removed, so the editor must rebuild everything from the other
    // formats that the copy left.
    const editor = new Editor({ extensions: createEditorExtensions() })
    onTestFinished(() => editor.destroy())
    editor.view.dom.dispatchEvent(new ClipboardEvent('paste', { clipboardData, cancelable: true }))
    expect(editorJsonToMarkdown(editor.getJSON().content)).toBe(ANSWER)
  },
)
