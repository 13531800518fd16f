import { MarkdownAnswer } from '../../markdown'

interface ConversationAnswerProps {
  text: string
  complete?: boolean
  /** Of a failed plugin run. */
  logId?: string
  /** State of a translation. */
  content?: string
}

export const ConversationAnswer = ({ text, complete = true, logId, content }: ConversationAnswerProps) => (
  <MarkdownAnswer
    mdText={text}
    from="cw"
    isAnswerComplete={complete}
    showStreamingCursor={false}
    showQuote={false}
    logId={logId}
    content={content}
  />
)
