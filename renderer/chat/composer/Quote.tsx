/*
 * Shows the draft's quoted passage with a button to drop it, and renders nothing while the quote
 * is empty. The quote is cleared in the open draft before onRemoved runs, so the parent acts on a
 * draft already without it.
 */
import { useAtomValue } from 'jotai'
import { openDraft, quoteAtom } from '../../conversation'
import { IconButton } from '../../shell/ui/marks/IconButton'
import css from './AskWindow.module.css'

/** The passage of an answer that the question is about. */
export function Quote({ onRemoved }: { onRemoved: () => void }) {
  const quote = useAtomValue(quoteAtom)
  const remove = (): void => {
    openDraft().change({ quote: '' })
    onRemoved()
  }
  return (
    quote && (
      <div role="group" aria-label="引用" className={css.quote}>
        <q title={quote}>{quote}</q>
        <IconButton icon="close" label="取消引用" onClick={remove} />
      </div>
    )
  )
}
