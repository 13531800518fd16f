/*
 * Presses export in a browser while the document is still changing: another article is being
 * opened, or a photo is being uploaded. Both tests show an EditorPage, put fake services into the
 * editor's context, use the export menu and wait for the message that appears.
 */
import type { Editor } from '@tiptap/core'
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { endShow, showForTest } from '../../../shell/showForTest'
import { articleOf } from '../articleOf'
import { EditorPage } from '../EditorPage'
import { uploadsOf } from '../files/fileHandler'
import { contextOf } from '../instanceContext'

afterEach(endShow)

test('what is opened right after the press is not exported in place of the document', async () => {
  let editor!: Editor
  showForTest(<EditorPage onEditorCreate={(created) => (editor = created)} />)
  await expect.poll(() => editor?.view.dom.isConnected).toBe(true)
  // It never settles, so the opened article stays on its way until the test ends.
  const getArticle = () => new Promise(() => {})
  contextOf(editor).set({ services: { apiFactory: { getArticleService: () => ({ getArticle }) } } as never })
  await page.getByRole('button', { name: '导出文档' }).click()
  // Added once the menu is open, so the press on the Word item sets it off, not the one before.
  document.addEventListener('click', () => void articleOf(editor).open('a'.repeat(24)), { once: true })
  await page.getByText('Word (.docx)', { exact: true }).click()
  await expect.element(page.getByText(/无法导出|已下载/)).toHaveTextContent('无法导出')
})

test('a photo that is still on its way into the text is exported with it', async () => {
  let editor!: Editor
  showForTest(<EditorPage onEditorCreate={(created) => (editor = created)} />)
  await expect.poll(() => editor?.view.dom.isConnected).toBe(true)
  const address = 'http://127.0.0.1:8787/a.png'
  let arrive!: (answer: object) => void
  const uploadAttachment = () => new Promise<object>((resolve) => (arrive = resolve))
  const services = { attachmentApiService: { uploadAttachment } }
  contextOf(editor).set({ chatId: 1, services: services as never })
  editor.commands.setContent('<p>前</p>')
  // Position 2 is behind 前: the paragraph's text begins at 1 and the character takes one.
  uploadsOf(editor).add([new File(['png'], 'a.png', { type: 'image/png' })], 2)
  const saving = vi.spyOn(URL, 'createObjectURL')
  await page.getByRole('button', { name: '导出文档' }).click()
  await page.getByText('Markdown', { exact: true }).click()
  await expect.element(page.getByText('导出中...')).toBeVisible()
  arrive({ code: 200, message: address })
  await expect.element(page.getByText('Markdown已下载到本地')).toBeVisible()
  // saveAs hands the finished file to createObjectURL, so the last call has the text to look into.
  expect(await (saving.mock.lastCall![0] as Blob).text()).toContain(address)
  saving.mockRestore()
})
