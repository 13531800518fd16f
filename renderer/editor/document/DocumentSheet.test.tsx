/*
 * Runs DocumentSheet on a real editor in a browser and checks what a user would notice: a text
 * grown piece by piece equals one shown at once, the cursor and marked words survive a change of
 * text, and a saved article opens unchanged. Every test gets its own editor from createSheet,
 * detached from the page; those that click or select attach its element first, since the browser's
 * pointer and selection need it there.
 */
import { Editor } from '@tiptap/core'
import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { DocumentSheet } from './DocumentSheet'
import { createEditorExtensions } from './extensions'

function createSheet() {
  const editor = new Editor({ element: document.createElement('div'), extensions: createEditorExtensions() })
  return { editor, sheet: new DocumentSheet(editor) }
}

/**
 * Five blocks: heading, paragraph, list, code and table. The blank line inside the code fence
 * would expose a writer that simply splits the text at blank lines.
 */
const part = (n: number): string => `## 第 ${n} 节

一段有**粗体**的话。
第二行。

- 一
- 二

\`\`\`js
let a = ${n}

let b
\`\`\`

| 甲 | 乙 |
| --- | --- |
| ${n} | 2 |

`
const text = Array.from({ length: 40 }, (_, n) => part(n)).join('')

test('a text that grows becomes the same as at one go, and the stored article moves none of it', async () => {
  const whole = createSheet()
  await whole.sheet.show({ content: text })
  const { editor, sheet } = createSheet()
  // Steps of 97 characters cut the Markdown at arbitrary places. As 97 isn't divisible by 5, only
  // each fifth piece waits for a frame, and the others follow at once. The loop stops short of the
  // full text; show brings the rest.
  for (let end = 0; end < text.length; end += 97) {
    sheet.grow(text.slice(0, end))
    if (end % 5 === 0) await new Promise(requestAnimationFrame)
  }
  // 40 parts of five blocks make about 200, so nearly all of the text has to be drawn before the
  // elements are collected.
  await expect.poll(() => editor.state.doc.childCount).toBeGreaterThan(190)
  const blocks = [...editor.view.dom.children].slice(0, 150)
  await sheet.show({ content: text })
  expect(editor.getHTML()).toBe(whole.editor.getHTML())
  // Compares the elements themselves, not their HTML: a block drawn anew would fail even if it
  // looked the same.
  expect(blocks.every((block, index) => block === editor.view.dom.children[index])).toBe(true)
  expect(editor.can().undo()).toBe(false)
})

test.each([
  ['above', (old: string) => `<p>新</p><p>的</p>${old}`],
  ['above and below', (old: string) => `<p>新</p>${old}<p>新</p>`],
  ['in the same paragraph', (old: string) => old.replace('这里', '新的，这里')],
])('in a newer text the cursor stands where it stood: %s', async (_where, change) => {
  const { editor, sheet } = createSheet()
  const old = `${'<p class="custom-paragraph">一段</p>'.repeat(300)}<p>在这里写</p><p>尾</p>`
  await sheet.show({ richContent: old })
  // Counted from the end: the last paragraph takes 3 positions, the closing of the one before it 1
  // and 写 1, so the cursor stands right before 写.
  editor.commands.setTextSelection(editor.state.doc.content.size - 5)
  await sheet.show({ richContent: change(old) })
  editor.view.dispatch(editor.state.tr.insertText('|'))
  expect(editor.getText()).toContain('这里|写')
})

test('what was saved opens as it was', async () => {
  const { editor, sheet } = createSheet()
  await sheet.show({ title: '题', content: text })
  editor.commands.insertContentAt(
    0,
    '<h2></h2><pre><code></code></pre><p>两个  空格</p><p data-indent="2"></p><ul><li data-indent="1"><p>项</p></li></ul>',
  )
  const saved = sheet.read()
  const other = createSheet()
  await other.sheet.show(saved)
  expect(other.sheet.read()).toEqual(saved)
  expect(other.editor.getHTML()).toBe(editor.getHTML())
})

test('the newest text holds, and an empty one empties the sheet', async () => {
  const { editor, sheet } = createSheet()
  const first = sheet.show({ content: text })
  const second = sheet.show({ content: '新的' })
  // The second call begins while the first is still under way, so the first has to report false.
  expect([await first, await second, editor.getText()]).toEqual([false, true, '新的'])
  await sheet.show({ content: '', richContent: '' })
  expect(sheet.isBlank).toBe(true)
})

test('whoever opens a text begins at its start', async () => {
  const { editor, sheet } = createSheet()
  await sheet.show({ content: text })
  // Position 0 lies before the first block, 1 is the first place inside it.
  expect(editor.state.selection.from).toBe(1)
  sheet.clear()
  await sheet.show({ richContent: '<p>一</p><p>二</p>' })
  expect(editor.state.selection.from).toBe(1)
})

test('whoever opens a text by a button and clicks at its start writes there', async () => {
  const { editor, sheet } = createSheet()
  const button = document.createElement('button')
  button.textContent = '打开'
  document.body.append(button, editor.view.dom)
  const open = async (title: string): Promise<void> => {
    await userEvent.click(button)
    sheet.setEditable(false)
    sheet.clear()
    await sheet.show({ content: `## ${title}\n\n第二段。\n\n第三段。` })
    sheet.setEditable(true)
  }
  await open('甲')
  await userEvent.click(editor.view.dom.children[1]!)
  await userEvent.keyboard('x')
  await open('乙')
  await open('丙')
  await userEvent.click(editor.view.dom.firstElementChild!, { position: { x: 1, y: 10 } })
  await userEvent.keyboard('y')
  expect(editor.getText()).toMatch(/^y丙/)
})

test('words that are marked while the text is being written stay marked when it is whole', async () => {
  const { editor, sheet } = createSheet()
  document.body.append(editor.view.dom)
  sheet.setEditable(false)
  const content = '第一段。\n\n第二段。'
  sheet.grow(content)
  await expect.poll(() => editor.view.dom.children.length).toBe(2)
  document.getSelection()!.selectAllChildren(editor.view.dom.firstElementChild!)
  // Locking a sheet that is locked already must leave marked words alone; locking an editable one
  // drops a selection in it.
  sheet.setEditable(false)
  await sheet.show({ content })
  sheet.setEditable(true)
  expect(String(document.getSelection())).toBe('第一段。')
})
