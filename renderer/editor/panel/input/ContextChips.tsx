/*
 * Shows the quoted picture and the quoted passage as chips above the question, with a preview for
 * the picture. Both are read from the draft, and both close buttons call the same callback, so it
 * is the parent that decides what is forgotten.
 */
import { useStore } from 'zustand'
import { IconButton } from '../../../shell/ui/marks/IconButton'
import { Picture } from '../../../shell/ui/things/Picture'
import { showPictures } from '../../../preview'
import css from './ChatInput.module.css'
import type { QuestionDraft } from './QuestionDraft'

interface ContextChipsProps {
  draft: QuestionDraft
  onForget: () => void
}

/** What the question is about: a passage or a picture of the document. */
export function ContextChips({ draft, onForget }: ContextChipsProps) {
  // Two narrow selectors keep this from rendering again with each character typed into the
  // question.
  const quote = useStore(draft.store, (state) => state.quote)
  const image = useStore(draft.store, (state) => state.quoteImage)
  // The two conditions are independent, so both chips can stand side by side. A quote of nothing
  // but white space shows no chip.
  return (
    <>
      {image && (
        <div role="group" aria-label="引用图片" className={css.quote}>
          <button
            type="button"
            aria-label={`预览 ${image.fileName}`}
            onClick={() => showPictures([{ url: image.src, fileName: image.fileName }])}
          >
            <Picture src={image.src} />
          </button>
          <span title={image.fileName}>{image.fileName}</span>
          <IconButton icon="close" label="清除引用图片" onClick={onForget} />
        </div>
      )}
      {quote.trim() && (
        <div role="group" aria-label="引用" className={css.quote}>
          <q title={quote}>{quote}</q>
          <IconButton icon="close" label="清除选中文本" onClick={onForget} />
        </div>
      )}
    </>
  )
}
