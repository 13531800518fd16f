import { isDocument, isPending } from '../chat/applyStreamEvent'
import type { EditorChatMessage } from '../chat/EditorChatMessage'

export type Messages = readonly EditorChatMessage[]

/** Changes a message, or adds it: behind the one that is named, else at the end. */
export function putMessage(messages: Messages, message: EditorChatMessage, behind?: string): Messages {
  const at = messages.findIndex(({ id }) => id === message.id)
  if (at >= 0) return messages.with(at, message)
  const place = messages.findIndex(({ id }) => id === behind)
  return place < 0 ? [...messages, message] : messages.toSpliced(place + 1, 0, message)
}

/** The question of an answer, and all that has been answered to it. */
export function findExchange(messages: Messages, answerId: string) {
  const place = messages.findIndex(({ id }) => id === answerId)
  const start = messages.slice(0, Math.max(0, place)).findLastIndex(isQuestion)
  const question = messages[start]
  if (!question) return null
  const end = messages.findIndex((message, index) => index > start && message.role === 'user')
  const answer = messages.slice(start + 1, end < 0 ? undefined : end).filter(({ type }) => !isRewrite(type))
  return { question, answer }
}

const isRewrite = (type: EditorChatMessage['type']): boolean => type.startsWith('rewrite')

/** Not one that opens a rewrite: such can't be asked again. */
const isQuestion = ({ role, metadata }: EditorChatMessage): boolean => role === 'user' && !metadata.runId

/** The stored conversation, and behind it what was asked here since. What the service has of that already counts once. */
export function joinHistory(stored: Messages, asked: Messages): Messages {
  const answered = new Set(asked.map(({ metadata }) => metadata.messageId).filter(Boolean))
  const known = stored.filter(({ role, metadata }) => role !== 'user' && answered.has(metadata.messageId))
  const questions = known.map((answer) => findExchange(stored, answer.id)?.question)
  return [...stored.filter((message) => !known.includes(message) && !questions.includes(message)), ...asked]
}

/** What has arrived of a stopped answer stays; null: nothing has. */
export function stopMessage(message: EditorChatMessage): EditorChatMessage | null {
  const { article } = message.content
  if (isPending(message)) return null
  const title = article?.title || '生成已停止'
  return {
    ...message,
    status: 'complete',
    content: { ...message.content, ...(article && { article: { ...article, title, isGenerating: false } }) },
    metadata: { ...message.metadata, isStopped: true },
  }
}

/** The newest document that a conversation made, or null. */
export function findEditorFileId(messages: Messages): string | null {
  for (const { role, content, metadata } of messages.toReversed()) {
    const fileId = role === 'system' ? metadata.extractedFileId : content.attachments?.findLast(isDocument)?.fileId
    if (role !== 'user' && typeof fileId === 'string' && fileId.trim()) return fileId
  }
  return null
}
