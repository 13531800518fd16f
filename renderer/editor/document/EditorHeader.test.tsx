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
  await userEvent.keyboard('x')
  expect(sheet.read().title).toBe('next')
  editor.destroy()
})
