import type { Editor } from '@tiptap/core'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { showForTest } from '../../../shell/showForTest'
import { articleOf } from '../articleOf'
import { EditorPage } from '../EditorPage'
import { contextOf } from '../instanceContext'

test('what is opened right after the press is not exported in place of the document', async () => {
  let editor!: Editor
  showForTest(<EditorPage onEditorCreate={(created) => (editor = created)} />)
  await expect.poll(() => editor?.view.dom.isConnected).toBe(true)
  const getArticle = () => new Promise(() => {})
  contextOf(editor).set({ services: { apiFactory: { getArticleService: () => ({ getArticle }) } } as never })
  await page.getByRole('button', { name: '导出文档' }).click()
  document.addEventListener('click', () => void articleOf(editor).open('a'.repeat(24)), { once: true })
  await page.getByText('Word (.docx)', { exact: true }).click()
  await expect.element(page.getByText(/无法导出|已下载/)).toHaveTextContent('无法导出')
})
