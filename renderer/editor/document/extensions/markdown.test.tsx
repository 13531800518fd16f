/*
 * Checks in a real browser what becomes of Markdown and of plain signs that are typed or pasted,
 * with the whole set of extensions in place. Each case opens an editor of its own, sends it keys
 * or a paste event, and then reads the result from the page, as text or as Markdown. The
 * extensions are tested together because several of them have a say in the same paste.
 */
import { Editor } from '@tiptap/core'
import { expect, onTestFinished, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { focusOn } from '../cursor'
import { createEditorExtensions } from './index'

function open(): Editor {
  const element = document.body.appendChild(document.createElement('div'))
  const editor = new Editor({ element, extensions: createEditorExtensions() })
  onTestFinished(() => {
    editor.destroy()
    element.remove()
  })
  editor.view.focus()
  return editor
}

function paste({ view }: Editor, text: string): void {
  // There is no `text/html` on this clipboard, since with it the Markdown plugin would leave the
  // paste to others.
  const clipboardData = new DataTransfer()
  clipboardData.setData('text/plain', text)
  view.dom.dispatchEvent(new ClipboardEvent('paste', { clipboardData, cancelable: true }))
}

test.each(['| a | b |\n| --- | --- |\n| 1 | 2 |\n| - | - |', 'a | b\n--- | ---\n1 | 2\n\\- | -'])(
  'a pasted table has the cells that were written: %j',
  (text) => {
    const editor = open()
    paste(editor, text)
    const rows = [...editor.view.dom.querySelectorAll('tr')]
    expect(rows.map(({ cells }) => [...cells].map(({ textContent }) => textContent).join())).toEqual([
      'a,b',
      '1,2',
      '-,-',
    ])
  },
)

test('a huge colspan in pasted Markdown makes no huge table', () => {
  const editor = open()
  // Each row has one cell, so the span has to shrink to 1. Kept at 300, it would have the second
  // row filled up to 300 cells, 301 in all.
  paste(editor, '# 表\n<table><tr><td colspan="300">一</td></tr><tr><td>二</td></tr></table>')
  expect(editor.view.dom.querySelectorAll('td')).toHaveLength(2)
})

test('pasted numbered points keep their first number, and are read as Markdown', () => {
  const editor = open()
  paste(editor, '3. **三**\n4. 四')
  expect(editor.storage.markdown.getMarkdown()).toBe('3. **三**\n4. 四')
  expect(editor.view.dom.querySelector('strong')?.textContent).toBe('三')
})

test.each([
  ['Markdown', '<p>后</p>', '# 一\n- 二\n', '# 一\n\n- 二\n\n后'],
  ['lines before a point', '<ul><li>后</li></ul>', '一\n二\n', '- 一\n- 二\n- 后'],
])('text that ends its last line is pasted before another one: %s', (_what, before, text, after) => {
  const editor = open()
  editor.commands.setContent(before)
  focusOn(editor, 'start')
  paste(editor, text)
  expect(editor.storage.markdown.getMarkdown()).toBe(after)
})

/**
 * To `keyboard`, a single "[" begins the name of a key; doubled, it types the sign itself.
 */
const enter = { typed: (_: Editor, text: string) => userEvent.keyboard(text.replaceAll('[', '[[')), pasted: paste }

test.each(['typed', 'pasted'] as const)('%s signs stay, unless they are marks', async (way) => {
  for (const text of ['a^2 + b^2', 'a == 1 或 b == 2', '2 * 3 * 4', '__年__月__日', '~~ a ~~', '![图](a.png)']) {
    // A new editor for each text, so that nothing typed before stands in front of it.
    const editor = open()
    await enter[way](editor, text)
    expect.soft(editor.getText()).toBe(text)
  }
  const editor = open()
  await enter[way](editor, '**a** _b_ ==c== ~~d~~')
  expect(editor.view.dom.querySelectorAll('strong, em, mark, s')).toHaveLength(4)
})

/**
 * Holds much that could pass for Markdown: a heading, stars, underscores and "==". The four
 * backslashes, the two blank lines in a row and the tab would show any loss of signs or spacing.
 */
const SOURCE = '# 注释\n\ndef run(a_b_c, *args):\n    self.__init__("\\\\\\\\server", *args)\n\n\n\tgo == on'

test.each([
  [false, SOURCE],
  [true, SOURCE],
  [true, '# 标题\n\n**重点**\n\n- 一\n- 二'],
  [true, '__init__'],
])('pasted text stays as it was copied (with Shift: %s): %j', async (hasShift, text) => {
  const editor = open()
  // A paste event doesn't tell whether Shift is down. The editor knows it from the key events, so
  // the key is held during the paste.
  if (hasShift) await userEvent.keyboard('{Shift>}')
  paste(editor, text)
  if (hasShift) await userEvent.keyboard('{/Shift}')
  expect(editor.getText()).toBe(text)
  expect(editor.view.dom.querySelectorAll('strong, em, mark, h1, ul')).toHaveLength(0)
})

test('what is typed as "__init__.py" stays so', async () => {
  const editor = open()
  // At the second "__" the text already looks like a bold "init", before ".py" is there.
  await userEvent.keyboard('__init__.py ')
  expect(editor.getHTML()).toContain('__init__.py')
})
