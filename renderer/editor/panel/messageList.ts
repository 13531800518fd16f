import { isDocument, isPending } from '../chat/applyStreamEvent'
import { createErrorMessage } from '../chat/chatMessages'
import type { EditorChatMessage } from '../chat/EditorChatMessage'
import { isRunning } from './messages/answerState'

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

/** The questions of a former opening that never reached the service, each with its failure. */
export function findUnsent(known: Messages, stored: Messages): Messages {
  const answered = known.filter(({ metadata }) => !metadata.unanswered)
  return known.flatMap((question, index) => {
    if (!question.metadata.unanswered) return []
    // it may have arrived although nothing came back
    const countIn = (messages: Messages): number => messages.filter((one) => asksTheSame(one, question)).length
    if (countIn(stored) > countIn(answered)) return []
    const next = known[index + 1]
    return next?.type === 'error' ? [question, next] : question
  })
}

const asksTheSame = (one: EditorChatMessage, other: EditorChatMessage): boolean =>
  one.role === 'user' && askedIn(one) === askedIn(other)

const askedIn = ({ content, metadata }: EditorChatMessage): string =>
  JSON.stringify([content.text, metadata.quote ?? '', content.attachments?.length ?? 0])

/** What stays of a conversation whose editor closes: no rewrites, and nothing that runs or waits. */
export function settleMessages(messages: Messages): Messages {
  return messages.flatMap((message, index) => {
    const { runId, unanswered, chatId = '' } = message.metadata
    if (runId || isPending(message)) return []
    if (isRunning(message)) return stopMessage(message) ?? []
    // the failure is what offers to ask again
    const lacksFailure = unanswered && messages[index + 1]?.type !== 'error'
    return lacksFailure ? [message, createErrorMessage('请求被中断', chatId)] : message
  })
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

/** The document that an answer has made. While the answer runs, its file may still be empty. */
export function fileIdOf(message: EditorChatMessage): string | undefined {
  const { role, content, metadata } = message
  if (role !== 'assistant' || isRunning(message)) return undefined
  const fileId =
    metadata.associatedFileId || content.attachments?.findLast((file) => file.fileId && isDocument(file))?.fileId
  return typeof fileId === 'string' && fileId.trim() ? fileId : undefined
}

/** The newest document that a conversation made, or null. */
export function findEditorFileId(messages: Messages): string | null {
  const newest = messages.findLast(fileIdOf)
  return (newest && fileIdOf(newest)) ?? null
}
