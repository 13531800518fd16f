/*
 * Two toolbar buttons put the selection or the whole document on the clipboard, as HTML for word
 * processors and as text in the same go. Both build their formats at the click, from the editor's
 * state at that moment, and hand them to copy(), which reports the outcome. The text is plain for
 * a selection and Markdown for the document.
 */
import type { Editor } from '@tiptap/core'
import { useStore } from 'zustand'
import { copyFormats } from '../../../markdown'
import { editorMessage } from '../../service/editorMessage'
import { articleOf } from '../articleOf'
import { type ButtonSize, ToolbarButton } from '../toolbar/ToolbarButton'
import { buildDocumentMarkdown } from './exportMarkdownFile'
import { selectedText } from './plainText'
import { documentToWordHtml, selectionToWordHtml } from './wordHtml'

interface CopyButtonProps {
  editor: Editor
  buttonSize?: ButtonSize
}

function copy(html: string, text: string, failure: string): void {
  if (copyFormats({ 'text/html': html, 'text/plain': text })) editorMessage.success('复制成功')
  else editorMessage.error(failure)
}

export function CopySelectionButton({ editor, buttonSize }: CopyButtonProps) {
  const copySelection = (): void => {
    if (editor.state.selection.empty) return void editorMessage.info('请先选中要复制的内容')
    copy(selectionToWordHtml(editor), selectedText(editor.state), '复制失败，请手动复制')
  }
  return <ToolbarButton icon="copy" title="复制" buttonSize={buttonSize} onClick={copySelection} />
}

export function CopyAllButton({ editor, buttonSize }: CopyButtonProps) {
  // Subscribed to, so that the button is enabled as soon as loading ends. Until then a copy could
  // hold nothing or a part.
  const phase = useStore(articleOf(editor).store, (state) => state.phase)
  return (
    <ToolbarButton
      icon="copy"
      title="复制全文"
      text="复制"
      buttonSize={buttonSize}
      disabled={phase === 'loading' || phase === 'failed'}
      onClick={() => copy(documentToWordHtml(editor), buildDocumentMarkdown(editor), '复制失败，请手动选择并复制')}
    />
  )
}
