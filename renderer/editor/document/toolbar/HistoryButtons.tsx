/*
 * Draws the undo and redo buttons, enabled while the editor is editable and its history holds a
 * step in that direction.
 */
import type { Editor } from '@tiptap/core'
import { redoDepth, undoDepth } from '@tiptap/pm/history'
import { useEditorValue } from '../useEditorValue'
import { run } from './run'
import { type ButtonSize, ToolbarButton } from './ToolbarButton'

interface ToolProps {
  editor: Editor
  buttonSize?: ButtonSize
}

/** Undo and redo. */
export function HistoryButtons({ editor, buttonSize }: ToolProps) {
  // Only the two flags are kept, not the depths: going from three undoable steps to four redraws
  // nothing, going from none to one does.
  const { canUndo, canRedo } = useEditorValue(editor, ({ isEditable, state }) => ({
    canUndo: isEditable && undoDepth(state) > 0,
    canRedo: isEditable && redoDepth(state) > 0,
  }))
  return (
    <>
      <ToolbarButton
        icon="undo"
        title="撤销"
        buttonSize={buttonSize}
        disabled={!canUndo}
        onClick={() => run(editor, (chain) => chain.undo())}
      />
      <ToolbarButton
        icon="redo"
        title="重做"
        buttonSize={buttonSize}
        disabled={!canRedo}
        onClick={() => run(editor, (chain) => chain.redo())}
      />
    </>
  )
}
