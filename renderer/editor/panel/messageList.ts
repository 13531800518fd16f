import { isDocument, isPending } from '../chat/applyStreamEvent'
import { COMPLETIONS_SOURCE, createErrorMessage } from '../chat/chatMessages'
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

/** Milliseconds by which clocks here and at the service may differ. */
const CLOCKS_MS = 60_000

/**
 * The stored conversation, and behind it what was asked in this page and isn't stored, or not yet: the service may keep a
 * question only when its answer ends, and some never reached it.
 * @param known what is shown so far
 * @param before what of it an earlier opening has left; everything since then stays as it is, and counts once
 */
export function joinHistory(stored: Messages, known: Messages, before: Messages): Messages {
  const asked = exchangesOf(known)
  const arrived = findArrived(asked, exchangesOf(stored))
  const kept = asked.filter((exchange) => {
    const isNew = exchange.some((message) => !before.includes(message))
    return isNew || (isAskedHere(exchange) && !arrived.has(exchange))
  })
  const shownHere = new Set(kept.flatMap((exchange) => arrived.get(exchange) ?? []))
  return [...stored.filter((message) => !shownHere.has(message)), ...kept.flat()]
}

/** Questions, each with all that was answered. */
function exchangesOf(messages: Messages): Messages[] {
  const starts = messages.flatMap(({ role }, index) => (index === 0 || role === 'user' ? index : []))
  return starts.map((start, index) => messages.slice(start, starts[index + 1]))
}

const isAskedHere = ([question]: Messages): boolean =>
  question?.role === 'user' && question.metadata.sourceApi === COMPLETIONS_SOURCE

/** Under which of the stored exchanges the service has those of this page. It doesn't tell whose a question was. */
function findArrived(asked: readonly Messages[], stored: readonly Messages[]): Map<Messages, Messages> {
  const found = new Map<Messages, Messages>()
  const left = new Set(stored)
  const find = (exchange: Messages, isIt: (one: Messages) => boolean): void => {
    const one = found.has(exchange) ? undefined : [...left].find(isIt)
    if (!one) return
    found.set(exchange, one)
    left.delete(one)
  }
  for (const exchange of asked) find(exchange, (one) => sharesAnswer(one, exchange) || one[0]?.id === exchange[0]?.id)
  // those of which something came back have arrived for certain
  const byCertainty = asked.filter(isAskedHere).toSorted((one, other) => isUnanswered(one) - isUnanswered(other))
  for (const exchange of byCertainty) find(exchange, ([question]) => isLaterCopy(question!, exchange[0]!))
  return found
}

const isUnanswered = ([question]: Messages): number => (question?.metadata.unanswered ? 1 : 0)

const sharesAnswer = (one: Messages, other: Messages): boolean =>
  one.some(
    ({ role, metadata: { messageId } }) =>
      role !== 'user' && messageId && other.some(({ metadata }) => metadata.messageId === messageId),
  )

const isLaterCopy = (stored: EditorChatMessage, asked: EditorChatMessage): boolean =>
  asksTheSame(stored, asked) && stored.timestamp.getTime() > asked.timestamp.getTime() - CLOCKS_MS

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
