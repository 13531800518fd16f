import { MarkdownAnswer } from '../../../markdown'
import type { MessageProps } from './types'

export const TextMessage = ({ message: { content, status } }: MessageProps) => (
  <MarkdownAnswer
    mdText={content.error?.message ?? content.article?.content ?? content.text ?? ''}
    isAnswerComplete={status !== 'streaming'}
    showQuote={false}
  />
)
