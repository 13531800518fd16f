import { Editor } from '@tiptap/core'
import { afterEach, expect, test } from 'vitest'
import { rememberSelection, replaceSelection } from './edits'
import { createEditorExtensions } from './extensions'

const editor = new Editor({ element: document.createElement('div'), extensions: createEditorExtensions() })
afterEach(() => editor.setEditable(true))

/** "«" and "»" stand around the selected text. */
function show(html: string): void {
  editor.commands.setContent(html)
  const places: number[] = []
  editor.state.doc.descendants((node, at) => {
    for (const { index } of node.text?.matchAll(/[«»]/g) ?? []) places.push(at + index)
  })
  const [from = 0, to = 0] = places
  editor
    .chain()
    .deleteRange({ from: to, to: to + 1 })
    .deleteRange({ from, to: from + 1 })
    .run()
  editor.commands.setTextSelection({ from, to: to - 1 })
}
const html = (): string =>
  editor
    .getHTML()
    .replaceAll(' class="custom-paragraph"', '')
    .replace(/<p><\/p>$/, '')

test.each([
  ['a word', '<h2>灯会«手册»指南</h2>', '**说明**', '<h2>灯会<strong>说明</strong>指南</h2>'],
  ['one item', '<ul><li>«一»</li><li>二</li></ul>', '甲', '<ul><li><p>甲</p></li><li><p>二</p></li></ul>'],
  ['items', '<ul><li>«一</li><li>二»</li></ul>', '甲\n乙', '<ul><li><p>甲</p></li><li><p>乙</p></li></ul>'],
  [
    'more lines',
    '<ul><li>«一</li><li>二»尾</li></ul>',
    '甲\n乙\n丙',
    '<ul><li><p>甲</p></li><li><p>乙</p></li><li><p>丙尾</p></li></ul>',
  ],
  ['fewer lines', '<p>«一</p><p>二</p><p>三»尾</p>', '甲', '<p>甲尾</p>'],
  ['a list for a paragraph', '<p>«一»</p>', '- 甲\n- 乙', '<ul><li><p>甲</p></li><li><p>乙</p></li></ul>'],
  ['lines for a paragraph', '<p>前«一»后</p>', '甲\n\n乙', '<p>前甲</p><p>乙后</p>'],
])('%s is replaced, and one step back brings it again', (_what, before, markdown, after) => {
  show(before)
  const old = html()
  expect(replaceSelection(editor, markdown)).toBe(true)
  expect(html()).toBe(after)
  editor.commands.undo()
  expect(html()).toBe(old)
})

test('a remembered passage moves along; a second text takes the place of the first', () => {
  show('<p>前«一»后</p>')
  const passage = rememberSelection(editor)!
  expect(passage.text).toBe('一')
  editor.commands.insertContentAt(0, '<p>新的一段</p>')
  editor.commands.setTextSelection(1)
  passage.replace('很长的甲')
  editor.commands.insertContentAt(1, '开头')
  passage.replace('乙')
  expect(html()).toBe('<p>开头新的一段</p><p>前乙后</p>')
  editor.commands.undo()
  passage.replace('丙')
  expect(html()).toBe('<p>开头新的一段</p><p>前丙后</p>')
})

test('a document that is being written by somebody else stays as it is', () => {
  show('<p>«一»</p>')
  const passage = rememberSelection(editor)!
  editor.setEditable(false)
  expect([replaceSelection(editor, '甲'), passage.replace('甲'), html()]).toEqual([false, false, '<p>一</p>'])
})
