import type { Editor } from '@tiptap/core'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { showForTest } from '../../../shell/showForTest'
import { changeQuietly } from '../cursor'
import { EditorPage } from '../EditorPage'

test('the words for which an address was typed get it, whatever has arrived before them and is written behind', async () => {
  let editor!: Editor
  showForTest(<EditorPage onEditorCreate={(created) => (editor = created)} />)
  await expect.poll(() => editor?.view.dom.isConnected).toBe(true)
  editor.commands.setContent('<p>前</p><p>看这里</p>')
  editor.view.focus()
  editor.commands.setTextSelection({ from: 5, to: 7 })
  await page.getByRole('button', { name: '添加链接' }).click()
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByText('请输入网址')).toBeVisible()
  await userEvent.keyboard('example.com')
  changeQuietly(editor, editor.state.tr.insertText('来了一个文件', 1))
  await userEvent.keyboard('{Enter}{End}，后面')
  expect(editor.view.dom.querySelector('a')?.textContent).toBe('这里')
})
