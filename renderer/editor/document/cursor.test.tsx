/*
 * Checks that a cursor which the user has just placed survives changes made by the program. It is
 * put into the page's own selection, so the editor's state is still behind when the text changes.
 */
import type { Editor } from '@tiptap/core'
import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { showForTest } from '../../shell/showForTest'
import { changeQuietly } from './cursor'
import { DocumentSheet } from './DocumentSheet'
import { EditorPage } from './EditorPage'

const TEXT = '<p>第一句。第二句。</p><p>尾</p>'

test('the cursor stays where the user has just put it', async () => {
  let editor!: Editor
  showForTest(
    <>
      <button type="button">存好了</button>
      <EditorPage onEditorCreate={(created) => (editor = created)} />
    </>,
  )
  await expect.poll(() => editor?.view.dom.isConnected).toBe(true)
  const sheet = new DocumentSheet(editor)
  await sheet.show({ richContent: TEXT })
  editor.view.focus()

  // the browser hasn't told of it yet when the text changes
  const putCursor = (at: number) =>
    document.getSelection()!.collapse(editor.view.dom.querySelector('p')!.firstChild, at)
  putCursor(2)
  sheet.setEditable(false)
  // The change is in the second paragraph, behind the cursor, so the cursor has no reason to move.
  await sheet.show({ richContent: TEXT.replace('尾', '新的尾') })
  sheet.setEditable(true)
  // Offset 2 is position 3, since the paragraph's opening takes one.
  expect(editor.state.selection.from).toBe(3)
  putCursor(4)
  changeQuietly(editor, editor.state.tr.insertText('新', 1))
  // Offset 4 is position 5, and the letter inserted at 1 pushes it to 6.
  expect(editor.state.selection.from).toBe(6)

  // nor does it count as the browser's own doing right after the focus has come back
  document.querySelector('button')!.focus()
  editor.view.dom.focus()
  await userEvent.keyboard('{Control>}{Home}{/Control}')
  await expect.poll(() => editor.state.selection.from).toBe(1)
})
