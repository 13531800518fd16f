/*
 * Runs the header in a real browser against a real editor, since focus, the cursor and pasting are
 * what is tested. The first test goes through a sheet that locks and replaces the document; the
 * second sends a paste event to the title. Both destroy their editor at the end.
 */
import { Editor } from '@tiptap/core'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { showForTest } from '../../shell/showForTest'
import { DocumentSheet } from './DocumentSheet'
import { EditorHeader } from './EditorHeader'
import { createEditorExtensions } from './extensions'

test('the title is locked with the text, and shows the next article’s although it has the focus', async () => {
  const editor = new Editor({ element: document.createElement('div'), extensions: createEditorExtensions() })
  const sheet = new DocumentSheet(editor)
  await expect.poll(() => editor.isInitialized).toBe(true)
  showForTest(<EditorHeader editor={editor} />)
  const title = page.getByRole('textbox', { name: '标题' })
  await title.fill('mine')
  expect(sheet.read().title).toBe('mine')

  sheet.setEditable(false)
  await sheet.show({ title: 'next' })
  await expect.element(title).toHaveValue('next')
  // The title still has the focus, so this key goes to it; being read-only by then, it has to stay
  // "next".
  await userEvent.keyboard('x')
  expect(sheet.read().title).toBe('next')
  editor.destroy()
})

test('lines that are pasted into the title become one, and one writes on behind them', async () => {
  const editor = new Editor({ element: document.createElement('div'), extensions: createEditorExtensions() })
  showForTest(<EditorHeader editor={editor} />)
  const title = page.getByRole('textbox', { name: '标题' })
  await title.fill('前后')
  const clipboardData = new DataTransfer()
  clipboardData.setData('text/plain', '一\r\n二\n')
  const field = title.element() as HTMLTextAreaElement
  // The cursor stands between the two characters. The last line break is trimmed and the inner one
  // becomes a space, so "一 二" goes in there, and the x typed next shows that the cursor ended up
  // behind it.
  field.setSelectionRange(1, 1)
  field.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  await userEvent.keyboard('x')
  await expect.element(title).toHaveValue('前一 二x后')
  editor.destroy()
})
