/*
 * Draws the toolbar labelled 文档: the AI writing menu first, then undo and redo, version history,
 * copying, export and closing. It keeps no state of its own and hands the same editor and button
 * size to every control.
 */
import type { Editor } from '@tiptap/core'
import { AIWritingAssistantMenu } from '../ai/AIMenus'
import { CopyAllButton } from '../export/CopyButtons'
import { ExportMenu } from '../export/ExportMenu'
import { VersionHistoryButton } from '../versions/VersionHistoryButton'
import { CloseEditorButton } from './CloseEditorButton'
import { HistoryButtons } from './HistoryButtons'
import css from './toolbar.module.css'
import { type ButtonSize, Separator } from './ToolbarButton'

interface EditorTopBarProps {
  editor: Editor
  buttonSize?: ButtonSize
  className?: string
}

export const EditorTopBar = ({ editor, buttonSize, className = '' }: EditorTopBarProps) => (
  <div role="toolbar" aria-label="文档" className={`${css.topBar} ${className}`}>
    <AIWritingAssistantMenu editor={editor} buttonSize={buttonSize} />
    <TopActionToolbar editor={editor} buttonSize={buttonSize} />
  </div>
)

function TopActionToolbar({ editor, buttonSize }: EditorTopBarProps) {
  // Spread into each tool below, so a tool added here should accept these two props. Where the
  // size is left undefined, ToolbarButton takes 'xs'.
  const tool = { editor, buttonSize }
  return (
    <div className={css.tools}>
      <HistoryButtons {...tool} />
      <VersionHistoryButton {...tool} />
      <Separator />
      <CopyAllButton {...tool} />
      <ExportMenu {...tool} />
      <Separator />
      <CloseEditorButton {...tool} />
    </div>
  )
}
