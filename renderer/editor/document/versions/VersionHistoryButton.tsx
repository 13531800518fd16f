/*
 * Opens the version history of a document from the toolbar. A press first waits on the article's
 * `keep`, then sets `showsVersions` in the editor's context, which mounts the panel in the body;
 * closing clears the flag. The folded days are kept here because the panel unmounts on closing and
 * would forget them.
 */
import type { Editor } from '@tiptap/core'
import { useState } from 'react'
import { createPortal } from 'react-dom'
import { articleOf } from '../articleOf'
import { contextOf } from '../instanceContext'
import { inTime } from '../patience'
import { type ButtonSize, ToolbarButton } from '../toolbar/ToolbarButton'
import { useInstanceContext } from '../useEditorValue'
import { VersionHistoryPanel } from './VersionHistoryPanel'

export function VersionHistoryButton({ editor, buttonSize }: { editor: Editor; buttonSize?: ButtonSize }) {
  const { showsVersions } = useInstanceContext(editor)
  const [isSaving, setSaving] = useState(false)
  // they stay as they are from one opening to the next
  const [toggledDays, setToggledDays] = useState<ReadonlySet<string>>(() => new Set())
  const show = (showsVersions: boolean): void => contextOf(editor).set({ showsVersions })
  const open = async (): Promise<void> => {
    setSaving(true)
    // The panel reads the versions as it mounts, so this has to come before `show`. The button is
    // disabled meanwhile, so a second press can't start another wait.
    await inTime(articleOf(editor).keep())
    setSaving(false)
    show(true)
  }
  return (
    <>
      <ToolbarButton
        icon="history"
        title={isSaving ? '保存中...' : '版本历史'}
        buttonSize={buttonSize}
        aria-haspopup="dialog"
        disabled={isSaving}
        onClick={() => void open()}
      />
      {showsVersions &&
        createPortal(
          <VersionHistoryPanel
            editor={editor}
            toggledDays={toggledDays}
            onToggle={setToggledDays}
            onClose={() => show(false)}
          />,
          document.body,
        )}
    </>
  )
}
