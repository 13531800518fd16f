/*
 * Wraps the shared Markdown renderer with the conversation's fixed settings, without cursor or
 * quote; text counts as complete unless told otherwise.
 */
import { MarkdownAnswer } from '../../markdown'

interface ConversationAnswerProps {
  text: string
  complete?: boolean
  /** Of a failed plugin run. */
  logId?: string
}

export const ConversationAnswer = ({ text, complete = true, logId }: ConversationAnswerProps) => (
  <MarkdownAnswer
    mdText={text}
    from="cw"
    isAnswerComplete={complete}
    showStreamingCursor={false}
    showQuote={false}
    logId={logId}
  />
)
