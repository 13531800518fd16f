import type { Editor } from '@tiptap/core'
import { useState } from 'react'
import { createPortal } from 'react-dom'
import { articleOf } from '../articleOf'
import { type ButtonSize, ToolbarButton } from '../toolbar/ToolbarButton'
import { VersionHistoryPanel } from './VersionHistoryPanel'

export function VersionHistoryButton({ editor, buttonSize }: { editor: Editor; buttonSize?: ButtonSize }) {
  const [isOpen, setOpen] = useState(false)
  // they stay as they are from one opening to the next
  const [toggledDays, setToggledDays] = useState<ReadonlySet<string>>(() => new Set())
  const open = async (): Promise<void> => {
    await articleOf(editor).keep()
    setOpen(true)
  }
  return (
    <>
      <ToolbarButton
        icon="history"
        title="版本历史"
        buttonSize={buttonSize}
        aria-haspopup="dialog"
        onClick={() => void open()}
      />
      {isOpen &&
        createPortal(
          <VersionHistoryPanel
            editor={editor}
            toggledDays={toggledDays}
            onToggle={setToggledDays}
            onClose={() => setOpen(false)}
          />,
          document.body,
        )}
    </>
  )
}
