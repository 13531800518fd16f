import type { ChatAttachment, EditorChatMessage } from '../../chat/EditorChatMessage'

/** A question as it is shown. */
export interface NormalizedUserMessage {
  text: string
  /** The passage or the picture that it is about. */
  quote?: string
  articleImageUrl?: string
  /** What was chosen in a menu; stands before the text. */
  instruction?: string
  attachments: readonly ChatAttachment[]
}

/** For choices that have no words of their own. */
const QUICK_ACTIONS: Record<string, string> = {
  润色: '帮我把这段话润色一下',
  缩写: '帮我把这段话缩写一下',
  扩写: '帮我把这段话扩写一下',
  续写: '帮我把这段话续写一下',
}

/** Choices that are shown without a quote, too. */
const REVIEW = /面试|综合|优化|重写|全局润色|optimize|review|check|summary|final|检查|总结/i

export function normalizeUserMessage({ content, metadata }: EditorChatMessage): NormalizedUserMessage {
  const { articleImageUrl, instruction = '' } = metadata
  const quote = metadata.quote?.trim() ? metadata.quote : undefined
  const { attachments = [] } = content
  // older clients have stored it for files without a name
  const text = (content.text ?? '').replace(/(?:attachment_)?\[object Object\]/g, '').trim()
  const isAbout = quote !== undefined || Boolean(articleImageUrl)
  return {
    text: quote && text === instruction ? (QUICK_ACTIONS[text] ?? text) : text,
    quote,
    articleImageUrl,
    instruction: instruction.trim() && (isAbout || REVIEW.test(instruction)) ? instruction : undefined,
    attachments: attachments.filter(({ url }) => !url || url !== quote),
  }
}
