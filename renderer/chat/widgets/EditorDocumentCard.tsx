/*
 * Finds the document that an answer made in the editor and draws it as a card with its title and
 * age. A click hands the whole answer to onCardClick, and the card counts as busy until that
 * promise settles.
 */
import { useState } from 'react'
import { type ChatAnswerRecord, asFields, asList, firstText } from '../../conversation'
import { fileIcon } from '../../shell/ui/things/fileIcon'
import css from './EditorDocumentCard.module.css'
import { timeAgo } from './timeAgo'

interface EditorDocumentCardProps {
  answer: ChatAnswerRecord
  /** Opens the answer in the writing editor. */
  onCardClick: (answer: ChatAnswerRecord) => Promise<void>
}

/** The document that an answer has made in the writing editor. */
export function EditorDocumentCard({ answer, onCardClick }: EditorDocumentCardProps) {
  const [isLoading, setLoading] = useState(false)
  // Date.now is passed as a function, so React calls it at mount and later renders measure the age
  // from the same moment.
  const [now] = useState(Date.now)
  const made = asList(answer.extension).map((entry) => asFields(entry))
  // Takes the first item of the first matching entry; further items aren't shown.
  const [first] = asList(made.find((entry) => entry?.application === 'vedrix')?.data)
  const document = asFields(first)
  if (!document) return null
  const title = firstText(document.title)
  const open = async (): Promise<void> => {
    setLoading(true)
    // The busy mark also goes when opening fails, so the card doesn't stay busy.
    await onCardClick(answer).finally(() => setLoading(false))
  }
  return (
    <button type="button" className={css.card} title={title} aria-busy={isLoading} onClick={() => void open()}>
      <img src={fileIcon('md')} alt="" width="28" height="28" />
      <span>
        <strong>{title}</strong>
        <small>{timeAgo(firstText(document.createTime), now)} · Markdown</small>
      </span>
    </button>
  )
}
