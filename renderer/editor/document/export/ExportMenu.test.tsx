/*
 * Opens a document whose loading never ends and checks that the export menu answers with a refusal
 * and not with a download.
 */
import type { Editor } from '@tiptap/core'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { showForTest } from '../../../shell/showForTest'
import { articleOf } from '../articleOf'
import { EditorPage } from '../EditorPage'
import { contextOf } from '../instanceContext'

test('a document that is still loading is not exported as an empty one', async () => {
  let editor!: Editor
  showForTest(<EditorPage onEditorCreate={(created) => (editor = created)} />)
  await expect.poll(() => editor?.view.dom.isConnected).toBe(true)
  // Never settles, which keeps the article from reaching the phase `open`. The ids set below are
  // complete, so missing ids can't be what stops the export.
  const getArticle = () => new Promise(() => {})
  contextOf(editor).set({
    services: { apiFactory: { getArticleService: () => ({ getArticle }) } } as never,
    // of the document before
    exportMetadata: { AIGC: { ProduceID: '1', PropagateID: '2' } } as never,
  })
  void articleOf(editor).open('a'.repeat(24))
  await page.getByRole('button', { name: '导出文档' }).click()
  await page.getByText('Markdown', { exact: true }).click()
  await expect.element(page.getByText(/无法导出|已下载/)).toHaveTextContent('无法导出')
})
