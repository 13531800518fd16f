import { useAtom } from 'jotai'
import { lazy, Suspense } from 'react'
import { MenuEntry } from '../../../shell/ui/composer/MenuEntry'
import { areNotesOpen, openNotes } from './state'

const NotesPanel = lazy(async () => ({ default: (await import('./NotesPanel')).NotesPanel }))

/** The notes over the chat page, once they were opened. */
export function Notes() {
  const [isOpen, setOpen] = useAtom(areNotesOpen)
  return (
    isOpen && (
      <Suspense>
        <NotesPanel onClose={() => setOpen(false)} />
      </Suspense>
    )
  )
}

export const NotesEntry = () => <MenuEntry icon="text" label="识别笔记" onClick={openNotes} />
