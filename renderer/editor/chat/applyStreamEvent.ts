/*
 * Folds the events of a streamed answer into a list of chat messages, leaving the given list and
 * its messages untouched. Thinking and text go to the message with the event's id, else to the
 * waiting placeholder, else to a new message at the end. There they add up until an end event
 * settles type, title and status. A file event adds a system notice, which later text and end
 * events look up by message id to turn the answer into an article, so it has to be applied before
 * them.
 */
import type { ChatStreamEvent, StreamedFile } from '../../../shared/service/editor'
import {
  COMPLETIONS_SOURCE,
  extractArticleTitle,
  formatDuration,
  generateMessageId,
  isLikelyImageUrl,
} from './chatMessages'
import type { ChatContent, EditorChatMessage, ThinkingChain } from './EditorChatMessage'

type Messages = readonly EditorChatMessage[]

/**
 * Title of an article that has no better one yet. `end` recognises it by this same text and drops
 * it.
 */
const GENERATING = '生成中...'

/**
 * The status decides, since a placeholder keeps its id once the answer has begun in it.
 */
export const isPending = ({ role, status, id }: EditorChatMessage): boolean =>
  role === 'assistant' && status === 'pending' && id.startsWith('placeholder_')

/** What the editor can open; answers bring other files, too. */
export const isDocument = ({ contentType }: Pick<StreamedFile, 'contentType'>): boolean =>
  !contentType || /markdown|html/i.test(contentType)

/**
 * Ids are compared as strings, but a missing one stays undefined instead of becoming the text
 * 'undefined'.
 */
const idOf = ({ messageId }: ChatStreamEvent): string | undefined =>
  messageId === undefined ? undefined : String(messageId)

/**
 * Without the check for undefined, an event that has no id would match an assistant message that
 * has none either.
 */
const isAnswerTo =
  (event: ChatStreamEvent) =>
  ({ role, metadata }: EditorChatMessage): boolean =>
    role === 'assistant' && metadata.messageId !== undefined && metadata.messageId === idOf(event)

/** The notice of the document that an answer has announced. */
const documentOf = (messages: Messages, event: ChatStreamEvent): EditorChatMessage['metadata'] | undefined =>
  messages.findLast(
    ({ role, metadata }) => role === 'system' && metadata.extractedFileId && metadata.messageId === idOf(event),
  )?.metadata

/** The id of an event's first file, if that is a document. */
export const documentNamedBy = ({ files }: ChatStreamEvent): string | undefined =>
  files?.[0] && isDocument(files[0]) ? files[0].fileId : undefined

/** Folds one event of an answer into the list of messages. Only messages that change are new objects. */
export function applyStreamEvent(event: ChatStreamEvent, messages: Messages): Messages {
  switch (event.event) {
    case 'thinking':
      return think(event, messages)
    case 'message':
      return event.content ? write(event, event.content, messages) : messages
    case 'message_end':
    case 'terminate':
      return end(event, messages)
    case 'error':
      return fail(event, messages)
    case 'file':
      return announce(event, messages)
    default:
      return messages
  }
}

/** Changes a message, or puts a new one at the end. */
const put = (messages: Messages, message: EditorChatMessage): Messages =>
  messages.some(({ id }) => id === message.id)
    ? messages.map((one) => (one.id === message.id ? message : one))
    : [...messages, message]

/** The answer's message; when it has none yet, the placeholder that waits for it, or else a new one. */
function messageFor(event: ChatStreamEvent, messages: Messages): EditorChatMessage {
  // The id goes first, so that later events of a begun answer don't take up another placeholder.
  const known = messages.findLast(isAnswerTo(event))
  if (known) return known
  const waiting = messages.findLast(isPending)
  // The placeholder's other metadata survives, such as the `messageType` that `think` reads.
  // Nothing is in the list yet: the caller has to put the result there.
  const metadata = { ...waiting?.metadata, ...originOf(event) }
  return waiting ? { ...waiting, metadata } : newMessage(event, 'text')
}

const newMessage = (event: ChatStreamEvent, type: EditorChatMessage['type']): EditorChatMessage => ({
  id: generateMessageId(),
  role: 'assistant',
  type,
  status: 'streaming',
  timestamp: event.createdAt ? new Date(event.createdAt) : new Date(),
  content: {},
  metadata: originOf(event),
})

const originOf = (event: ChatStreamEvent): EditorChatMessage['metadata'] => ({
  model: event.modelName,
  messageId: idOf(event),
  chatId: event.chatId,
  sourceApi: COMPLETIONS_SOURCE,
})

function think(event: ChatStreamEvent, messages: Messages): Messages {
  const message = messageFor(event, messages)
  // The first event sets the start and later ones keep it, or the duration would count from the
  // last thought only.
  const startTime = message.metadata.thinkingStartTime ?? Date.now()
  const metadata = { ...message.metadata, thinkingStartTime: startTime }
  // what waits for a picture goes on waiting
  if (message.type === 'image' || metadata.messageType === 'image') return put(messages, { ...message, metadata })

  // All thoughts share a single step: 'ab' followed by 'cd' gives one step 'abcd', not two.
  // `totalTime` stays 0 until `endThinking` fills it in.
  const before = message.content.thinkingChain?.steps[0]?.content ?? ''
  const thinking = before + (event.thinking ?? '')
  const steps = thinking ? [{ step: 1, content: thinking, reason: thinking, startTime }] : []
  return put(messages, {
    ...message,
    type: 'thinking_chain',
    status: 'thinking',
    content: { ...message.content, thinkingChain: { steps, totalTime: 0, currentStep: thinking } },
    metadata: { ...metadata, thinking, ui: { ...metadata.ui, showThinking: true } },
  })
}

/** The thoughts are over: says how long they took. */
export function endThinking(message: EditorChatMessage): EditorChatMessage {
  const { thinkingStartTime, thinkingDuration } = message.metadata
  const chain = message.content.thinkingChain
  // `write` calls this for every piece of text. Once a duration is set the message comes back as
  // it is, so only the first piece stops the clock.
  if (!chain || thinkingStartTime === undefined || thinkingDuration !== undefined) return message
  // Begun at 1000 and ended at 4500, the chain and its step both get 3500.
  const totalTime = Date.now() - thinkingStartTime
  const thinkingChain: ThinkingChain = {
    ...chain,
    totalTime,
    steps: chain.steps.map((step) => ({ ...step, elapsedTime: totalTime })),
  }
  return {
    ...message,
    content: { ...message.content, thinkingChain },
    metadata: { ...message.metadata, thinkingDuration: totalTime, thinkingTime: formatDuration(totalTime) },
  }
}

function write(event: ChatStreamEvent, content: string, messages: Messages): Messages {
  const message = endThinking(messageFor(event, messages))
  const document = documentOf(messages, event)
  const common = {
    ...message,
    status: 'streaming' as const,
    metadata: { ...message.metadata, associatedFileId: document?.extractedFileId ?? message.metadata.associatedFileId },
  }
  const { article, thinkingChain, text = '' } = message.content
  // Text of an article is added to its content and never tested for being a picture, so an address
  // in it stays text.
  if (message.type === 'article' || document) {
    const known = article ?? { title: document?.fileName || GENERATING, content: '' }
    const grown = { ...known, content: known.content + content, isGenerating: true }
    return put(messages, { ...common, type: 'article', content: { ...message.content, text: '', article: grown } })
  }
  // The test sees this event's piece alone, not the text gathered so far.
  if (isLikelyImageUrl(content))
    return put(messages, { ...common, type: 'image', content: addPicture(message.content, content.trim()) })
  return put(messages, {
    ...common,
    type: thinkingChain ? 'thinking_chain' : 'text',
    content: { ...message.content, text: text + content },
  })
}

function addPicture(content: ChatContent, url: string): ChatContent {
  // A picture that comes twice is listed once: the search returns the known object, which
  // `includes` then finds by identity. The second different one gets the number 2.
  const images = content.images ?? []
  const image = images.find((one) => one.url === url) ?? {
    url,
    alt: images.length === 0 ? '生成的图片' : `生成的图片 ${images.length + 1}`,
  }
  return {
    ...content,
    thinkingChain: undefined,
    text: '',
    image,
    images: images.includes(image) ? images : [...images, image],
  }
}

function end(event: ChatStreamEvent, messages: Messages): Messages {
  // An end that fits no message creates none; the list stays as it is.
  const known = messages.findLast(isAnswerTo(event)) ?? messages.findLast(isPending)
  if (!known) return messages
  // Only `terminate` closes the thoughts and adds files and references. After `message_end` an
  // answer goes on streaming, unless it is a structured one.
  const isOver = event.event === 'terminate'
  const message = isOver ? endThinking(known) : known
  const [file] = event.files ?? []
  const document = documentOf(messages, event)
  // `originOf` sets `model` even when the event names none, so the earlier value has to be
  // restored behind it.
  const metadata = {
    ...message.metadata,
    ...originOf(event),
    model: event.modelName ?? message.metadata.model,
    associatedFileId: document?.extractedFileId ?? message.metadata.associatedFileId ?? documentNamedBy(event),
    ...(isOver && event.referenceFiles && { referenceFiles: event.referenceFiles }),
  }
  // A copy, since article and attachments are assigned below and the old message must not change.
  const content = { ...message.content }
  // such an answer has been given its article already
  const isStructured = message.type === 'complex' && content.article !== undefined
  // One sign is enough: the type so far, an announced document, or a first file that is a
  // document.
  const isArticle =
    !isStructured && (message.type === 'article' || document !== undefined || (file !== undefined && isDocument(file)))
  if (isArticle) {
    // The file's content replaces what was streamed, even when it is empty. Its title goes before
    // the known one, and the text is searched for a title last.
    const text = file?.content ?? content.article?.content ?? ''
    const title = content.article?.title === GENERATING ? undefined : content.article?.title
    content.article = {
      title: file?.title || title || extractArticleTitle(text || content.text || ''),
      content: text,
      isGenerating: !isOver && !text,
    }
  }
  if (isOver && event.files) content.attachments = [...(content.attachments ?? []), ...event.files.map(toAttachment)]
  const type = isArticle ? 'article' : isOver && event.files?.length ? typeWithFiles(content) : message.type
  return put(messages, {
    ...message,
    type,
    status: isOver || isStructured ? 'complete' : 'streaming',
    content,
    metadata,
  })
}

const typeWithFiles = ({ thinkingChain, text, article }: ChatContent): EditorChatMessage['type'] =>
  thinkingChain ? 'thinking_chain' : text || article ? 'complex' : 'file'

/**
 * The first size that is given counts, even 0; with nothing but the content 'abc' it is 3.
 */
const toAttachment = ({ fileId, title, contentType, content, url, fileSize, contentLength }: StreamedFile) => ({
  fileId,
  fileName: title,
  title,
  contentType,
  content,
  url,
  contentLength: fileSize ?? contentLength ?? content?.length ?? 0,
})

/**
 * Only a placeholder that still waits is turned into the error. An answer that has begun keeps its
 * text, and the error follows as a message of its own.
 */
function fail(event: ChatStreamEvent, messages: Messages): Messages {
  const message = messages.findLast(isPending) ?? newMessage(event, 'error')
  const text = event.errorMsg || '未知错误'
  return put(messages, {
    ...message,
    type: 'error',
    status: 'error',
    content: { error: { code: 'AI_ERROR', message: text } },
    metadata: { ...message.metadata, ...originOf(event), errorMsg: text },
  })
}

/**
 * Only the first file is announced. Without `extractedFileId` the notice is not found by
 * `documentOf`, so a file of another kind doesn't make the answer an article.
 */
function announce(event: ChatStreamEvent, messages: Messages): Messages {
  const [file] = event.files ?? []
  if (!file) return messages
  const { fileId, title, contentType } = file
  return [
    ...messages,
    {
      ...newMessage(event, 'system'),
      role: 'system',
      status: 'complete',
      content: { text: `文件已生成: ${title}` },
      // a table or a PDF is no document for the editor
      metadata: {
        ...originOf(event),
        fileName: title,
        contentType,
        ...(isDocument(file) && { extractedFileId: fileId }),
      },
    },
  ]
}
