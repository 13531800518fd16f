import type { ChatPicture, EditorChatMessage } from '../../chat/EditorChatMessage'
import { splitTagged, toMarkdown } from '../messages/answerText'

export type MessageActionName = 'regenerate' | 'copy' | 'insert'

/** The picture that a message is about. */
export function getMessageImage({ content }: EditorChatMessage): ChatPicture | null {
  const { image, images = [], attachments = [] } = content
  const drawn = image?.url ? image : images.find(({ url }) => url)
  if (drawn) return { url: drawn.url, alt: drawn.alt }
  const file = attachments.find(
    ({ url, contentType = '', fileName = '' }) =>
      url && (/^image\//i.test(contentType) || /\.(png|jpe?g|gif|webp|bmp)$/i.test(fileName)),
  )
  return file?.url ? { url: file.url, alt: file.title || file.fileName || '' } : null
}

export const getMessageCopyText = (message: EditorChatMessage): string =>
  getMessageImage(message)?.url ?? textOf(message)

/** As it is read: without tags, and with its line ends. */
const textOf = ({ content: { text = '' } }: EditorChatMessage): string =>
  splitTagged(text)
    .map((part) => toMarkdown(part.text).trim())
    .join('\n\n')

/** Markdown for the document. */
export function getMessageInsertText(message: EditorChatMessage): string {
  const image = getMessageImage(message)
  if (!image) return textOf(message)
  const address = image.url.replace(/[<>()\s]/g, (sign) => `%${sign.charCodeAt(0).toString(16)}`)
  return `![${image.alt.replace(/[[\]\n]/g, '') || '图片'}](${address})`
}

/** They bring their own buttons, or are more than a text. */
const QUIET = new Set<EditorChatMessage['type']>(['article', 'search', 'file', 'complex', 'rewrite_group'])

/** What the reader can do with an answer. @param isLast the last one that was given */
export function actionsOf(message: EditorChatMessage, isLast: boolean): MessageActionName[] {
  const { role, type, status, metadata } = message
  const isAnswer = role === 'assistant'
  const hasContent = !QUIET.has(type) && type !== 'error' && getMessageCopyText(message).trim() !== ''
  const canRegenerate = isAnswer && isLast && (hasContent || status === 'error' || metadata.isStopped === true)
  return [
    ...(canRegenerate ? (['regenerate'] as const) : []),
    ...(hasContent ? (['copy'] as const) : []),
    ...(hasContent && isAnswer ? (['insert'] as const) : []),
  ]
}
