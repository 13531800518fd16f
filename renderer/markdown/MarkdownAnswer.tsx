import { memo, useContext, useMemo, useState, type CSSProperties, type MouseEvent } from 'react'
import { useAiCharacterStore, useBotStore } from '../conversationList'
import { DrawnText } from './DrawnText'
import { MediaOnPress } from './MediaOnPress'
import { isFailedRun, PluginRunError } from './PluginRunError'
import { useQuoteFlag } from './quote/useQuoteFlag'
import { hasWrappedLines } from './text/wrappedLines'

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
  /** Footnote marks tell a number and open nothing. */
  plainMarks?: boolean
  /** The text is a file: lines that only tell where links lead aren't shown. */
  isFile?: boolean
  /** The text is reasoning, drawn quieter. */
  isThinking?: boolean
}

/** The text of one answer, drawn from Markdown. */
export const MarkdownAnswer = memo(function MarkdownAnswer(props: MarkdownAnswerProps) {
  const { mdText, isAnswerComplete = false, showStreamingCursor = true, currentIndex = -1, showQuote = true } = props
  const { from = '', mdStyle, isThinking = false, isCurDeepReport = false, onClick, setDom } = props
  const { content: translation, sourceIndex, disableXssFilter: anyHtml, plainMarks, isFile } = props

  const channel = useBotStore((store) => store.botDetailInfo?.channel ?? '')
  const isPlainChat = useAiCharacterStore((store) => !store.isAiMode) && !channel
  useQuoteFlag(isPlainChat)
  const deepReport = isCurDeepReport || channel === 'deep_report'
  const mediaOnPress = useContext(MediaOnPress)
  const isWrapped = useMemo(() => isFile && hasWrappedLines(mdText), [isFile, mdText])
  const rules = useMemo(
    () => ({ translation, sourceIndex, anyHtml, deepReport, plainMarks, isFile, isWrapped, mediaOnPress }),
    [translation, sourceIndex, anyHtml, deepReport, plainMarks, isFile, isWrapped, mediaOnPress],
  )

  const isStreaming = showStreamingCursor && currentIndex === -1 && !isAnswerComplete
  const [hasGrown] = useState(!isAnswerComplete)
  const state = [
    'result-inner',
    isAnswerComplete && 'end',
    isStreaming && 'result-streaming last-chat-loading',
    hasGrown && 'has-grown',
  ]
  const className = state.filter(Boolean).join(' ')
  return (
    <div className={`markdown-body ${from}${isThinking ? ' is-thinking' : ''}`} style={mdStyle}>
      {isFailedRun(mdText, isAnswerComplete) ? (
        <div className={className}>
          <PluginRunError logId={props.logId} />
        </div>
      ) : (
        <DrawnText
          text={mdText}
          complete={isAnswerComplete}
          rules={rules}
          className={className}
          canQuote={isPlainChat && isAnswerComplete && showQuote}
          onClick={onClick}
          onDrawn={setDom && ((html) => setDom(html, currentIndex))}
        />
      )}
    </div>
  )
})
