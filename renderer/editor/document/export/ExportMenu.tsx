import type { Editor } from '@tiptap/core'
import { useState } from 'react'
import { editorMessage } from '../../service/editorMessage'
import { articleOf } from '../articleOf'
import { uploadsOf } from '../files/fileHandler'
import { contextOf } from '../instanceContext'
import { inTime } from '../patience'
import { type ButtonSize, ToolbarButton } from '../toolbar/ToolbarButton'
import { ToolbarMenu } from '../toolbar/ToolbarMenu'
import { exportMarkdownFile } from './exportMarkdownFile'

export function ExportMenu({ editor, buttonSize }: { editor: Editor; buttonSize?: ButtonSize }) {
  const [isBusy, setBusy] = useState(false)
  const run = async (take: (editor: Editor) => Promise<void>): Promise<void> => {
    setBusy(true)
    await take(editor)
    setBusy(false)
  }
  return (
    <ToolbarMenu
      icon="download"
      title="导出文档"
      text={isBusy ? '导出中...' : '导出'}
      buttonSize={buttonSize}
      disabled={isBusy}
    >
      <ToolbarButton toolType="node" icon="file" title="Word (.docx)" onClick={() => void run(saveWord)} />
      <ToolbarButton toolType="node" icon="file" title="Markdown" onClick={() => void run(saveMarkdown)} />
      <ToolbarButton toolType="node" icon="space" title="个人空间" onClick={() => void run(saveInSpace)} />
    </ToolbarMenu>
  )
}

const saveWord = (editor: Editor): Promise<void> =>
  exportFile(editor, 'Word文档已下载到本地', async () => (await import('./word/exportToDocx')).exportToDocx)

const saveMarkdown = (editor: Editor): Promise<void> =>
  exportFile(editor, 'Markdown已下载到本地', async () => exportMarkdownFile)

/** @param load gets what writes the file: another document may be open by then */
async function exportFile(
  editor: Editor,
  success: string,
  load: () => Promise<(editor: Editor) => void | Promise<void>>,
): Promise<void> {
  const isThere = followDocument(editor)
  try {
    const write = await load()
    await awaitFiles(editor)
    if (!(await ensureExportIds(editor, isThere)))
      return void editorMessage.error('文档还没有保存，无法导出，请稍后再试')
    await write(editor)
    editorMessage.success(success)
  } catch (error) {
    console.error('导出失败:', error)
    editorMessage.error('导出失败，请重试')
  }
}

/** Until a document is whole, the sheet holds nothing or a part, and the ids are those of the one before. */
function followDocument(editor: Editor): () => boolean {
  const article = articleOf(editor)
  const { fileId } = article.state
  return () => article.state.phase === 'open' && article.state.fileId === fileId
}

/** Exported files name the document by ids that it gets when it is saved. A text without a file has none. */
async function ensureExportIds(editor: Editor, isThere: () => boolean): Promise<boolean> {
  const article = articleOf(editor)
  const { AIGC } = contextOf(editor).get().exportMetadata ?? {}
  if (!isThere() || (AIGC?.ProduceID && AIGC.PropagateID) || !article.state.fileId) return isThere()
  return Boolean(await inTime(article.fetchIds())) && isThere()
}

/** Photos of pasted text come into it a moment later. The export has them, unless they take too long. */
async function awaitFiles(editor: Editor): Promise<void> {
  const { queue } = uploadsOf(editor)
  await inTime(queue.whenArrived())
  if (queue.refusal()) editorMessage.warning('还有文件没有上传完成，导出的文档里没有它们')
}

async function saveInSpace(editor: Editor): Promise<void> {
  const article = articleOf(editor)
  const { state } = article // the assistant may begin another one meanwhile
  const isThere = followDocument(editor)
  await awaitFiles(editor)
  if (!isThere() || !(await inTime(article.save()))) return void editorMessage.error('文档还没有保存，请稍后再上传')
  if (await article.uploadToPersonalSpace(state)) editorMessage.success('文档已上传到个人空间')
  else editorMessage.error('上传失败，请重试')
}
