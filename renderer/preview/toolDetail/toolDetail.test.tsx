/*
 * Draws the panel in a browser and checks what a user finds there: the title, numbered lines, the
 * button for a binary file, and the reason of a failure.
 */
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { showForTest } from '../../shell/showForTest'
import { ToolDetailPanel } from './ToolDetailPanel'
import type { FileReadInfo, ToolPreview } from './toolPreview'

/**
 * The spread comes last, so a test names just the fields it is about and the rest describe a call
 * that succeeded.
 */
const show = (preview: Partial<ToolPreview>) =>
  showForTest(
    <ToolDetailPanel
      preview={{
        title: '',
        statusText: '执行完成',
        detail: '',
        kind: 'file',
        isError: false,
        canOpen: true,
        ...preview,
      }}
      onClose={() => {}}
    />,
  )
/**
 * The second line has a number but no text: it must keep 13 and not fall back to its position, 2.
 */
const file: FileReadInfo = {
  path: 'notes.txt',
  lines: 2,
  content: '12|<b>first</b>\n13|',
  name: 'notes.txt',
  ext: 'txt',
  mimeType: '',
  bytes: 0,
  previewUrl: '',
  downloadUrl: '',
  storageKey: '',
  isBinary: false,
  binaryReason: '',
  raw: {},
}

test('a file shows its lines as they are, under their own numbers, or offers to open', async () => {
  // toolPreviewTitle cuts off the colon and the tool's name, hence the exact heading below.
  show({ title: '正在写入文件： write_file', fileRead: file })
  await expect.element(page.getByRole('heading', { name: '正在写入文件', exact: true })).toBeVisible()
  // Tags that appear as text show that the content isn't taken for markup.
  await expect.element(page.getByRole('listitem').first()).toHaveTextContent('<b>first</b>')
  await expect.element(page.getByRole('listitem').nth(1)).toHaveAttribute('data-number', '13')

  const openFile = vi.fn()
  // The content is still set, but `isBinary` decides, so the button takes the place of the lines.
  show({ title: 'b', fileRead: { ...file, isBinary: true, openFile } })
  await page.getByRole('button', { name: '打开文件预览' }).click()
  expect(openFile).toHaveBeenCalledOnce()
})

test('a failed command says so, with its reason', async () => {
  show({
    title: 'c',
    isError: true,
    execution: { code: 'cat x', language: '', output: 'partly', error: 'No such file' },
  })
  await expect.element(page.getByRole('heading', { name: '代码执行异常' })).toBeVisible()
  await expect.element(page.getByText('No such file')).toBeVisible()
})
