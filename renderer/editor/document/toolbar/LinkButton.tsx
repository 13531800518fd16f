/*
 * Draws the link button, which checks the selection and hands its range to onEdit; it doesn't
 * change the document itself.
 */
import type { Range } from '@tiptap/core'
import { editorMessage } from '../../service/editorMessage'
import { useEditorValue } from '../useEditorValue'
import type { ToolProps } from './FormatButtons'
import { ToolbarButton } from './ToolbarButton'

/** Asks for the address of what is selected. */
export function LinkButton({ editor, buttonSize, onEdit }: ToolProps & { onEdit: (range: Range) => void }) {
  const isLink = useEditorValue(editor, () => editor.isActive('link'))
  const edit = (): void => {
    // A selection of table cells has several ranges. With a single range, both ends must still lie
    // in the same parent node.
    const { empty, from, to, $from, $to, ranges } = editor.state.selection
    if (empty) editorMessage.error('请先选择要添加链接的文本')
    else if (ranges.length > 1 || !$from.sameParent($to))
      editorMessage.error('不支持跨段落添加链接，请在单个段落内选择文本')
    else onEdit({ from, to })
  }
  return (
    <ToolbarButton
      icon="link"
      title={isLink ? '编辑链接' : '添加链接'}
      buttonSize={buttonSize}
      isActive={isLink}
      onClick={edit}
    />
  )
}
