import type { ChatPicture, EditorChatMessage } from '../../chat/EditorChatMessage'
import { splitTagged, toMarkdown } from '../messages/answerText'

export type MessageActionName = 'regenerate' | 'copy' | 'insert'

/** The pictures that a message is about: all that were drawn, else the first among its files. */
export function getMessageImages({ content }: EditorChatMessage): ChatPicture[] {
  const { image, images = [], attachments = [] } = content
  const drawn = (images.length > 0 || !image ? images : [image]).filter(({ url }) => url)
  if (drawn.length > 0) return drawn
  const file = attachments.find(
    ({ url, contentType = '', fileName = '' }) =>
      url && (/^image\//i.test(contentType) || /\.(png|jpe?g|gif|webp|bmp)$/i.test(fileName)),
  )
  return file?.url ? [{ url: file.url, alt: file.title || file.fileName || '' }] : []
}

export const getMessageCopyText = (message: EditorChatMessage): string =>
  getMessageImages(message)
    .map(({ url }) => url)
    .join('\n') || textOf(message)

/** As it is read: without tags, and with its line ends. */
const textOf = ({ content: { text = '' } }: EditorChatMessage): string =>
  splitTagged(text)
    .map((part) => toMarkdown(part.text).trim())
    .join('\n\n')

/**
 * Markdown for the document.
 * @param picture the one that was chosen among several
 */
export function getMessageInsertText(message: EditorChatMessage, picture?: ChatPicture): string {
  const images = picture ? [picture] : getMessageImages(message)
  return images.map(toMarkdownImage).join('\n\n') || textOf(message)
}

function toMarkdownImage(image: ChatPicture): string {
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
