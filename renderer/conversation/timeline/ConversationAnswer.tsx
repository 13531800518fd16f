import { MarkdownAnswer } from '../../markdown'

export const ConversationAnswer = ({ text, complete = true }: { text: string; complete?: boolean }) => (
  <MarkdownAnswer mdText={text} from="cw" isAnswerComplete={complete} showStreamingCursor={false} showQuote={false} />
)
