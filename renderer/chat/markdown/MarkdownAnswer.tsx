import DOMPurify from 'dompurify'
import markdownIt from 'markdown-it'
import { memo, useMemo, type CSSProperties, type MouseEvent } from 'react'

export interface MarkdownAnswerProps {
  mdText: string
  /** The answer has finished streaming. */
  isAnswerComplete?: boolean
  /** A cursor at the end while the answer is incomplete. */
  showStreamingCursor?: boolean
  /** Place of the answer in the caller's list; -1 for the live answer. */
  currentIndex?: number
  /** Tag of the caller, a second class beside "markdown-body". */
  from?: string
  /** State of the translation toolbar: JSON of result, from and to. */
  content?: string
  /** A click anywhere on the drawn text. */
  onClick?: (event: MouseEvent<HTMLElement>) => void
  /** The reference source being shown; turns picture tags of document passages into links. */
  sourceIndex?: string
  mdStyle?: CSSProperties
  /** Sent with the report of a failed plugin run. */
  logId?: string
  /** Whether selected text can be quoted in the next question. */
  showQuote?: boolean
  /** Receives the HTML of the drawn answer. */
  setDom?: (html: string, currentIndex: number) => void
  /** HTML inside the text keeps every harmless tag and attribute, not only the listed ones. */
  disableXssFilter?: boolean
  isCurDeepReport?: boolean
  /** The text is reasoning, drawn quieter. */
  isThinking?: boolean
}

const markdown = markdownIt({ breaks: true })

/** The text of one answer, drawn from Markdown. */
export const MarkdownAnswer = memo(function MarkdownAnswer(props: MarkdownAnswerProps) {
  const { mdText, from = '', mdStyle, onClick } = props
  const html = useMemo(() => DOMPurify.sanitize(markdown.render(mdText)), [mdText])
  return (
    <div className={`markdown-body ${from}`.trim()} style={mdStyle}>
      <div className="result-inner" onClick={onClick} dangerouslySetInnerHTML={{ __html: html }} />
    </div>
  )
})
