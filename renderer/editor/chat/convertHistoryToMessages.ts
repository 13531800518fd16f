/*
 * Turns a stored chat, as the service returns it, into messages for the editor's chat. An entry
 * yields its question, if it has one, and then its answers, each read on its own, so that one bad
 * record costs only its own place. For an answer, readChoice finds out whether the text is a
 * picture address, an article or plain words, fills the content and picks the type; toAnswer adds
 * id, time and metadata. Missing ids and times are made up anew, so two runs can differ there.
 */
import type { Id } from '../../../shared/service/endpoint'
import {
  type ChatHistoryResponse,
  EDITOR_SUCCESS,
  type EditorApiResponse,
  type HistoryAnswer,
  type HistoryChoice,
  type HistoryQuestion,
  type ServiceTime,
} from '../../../shared/service/editor'
import { classifyMessageType, createBrokenMessage, generateMessageId, isLikelyImageUrl, UNTITLED } from './chatMessages'
import type { ChatArticle, ChatContent, EditorChatMessage, MessageType } from './EditorChatMessage'

const SOURCE = '/chat_history'

export function convertHistoryToMessages({ code, data }: EditorApiResponse<ChatHistoryResponse>): EditorChatMessage[] {
  // A failed response gives an empty list, the same as a chat without messages.
  if (code !== EDITOR_SUCCESS || !data) return []
  const readAlone = (role: EditorChatMessage['role'], read: () => EditorChatMessage | undefined) => {
    try {
      // The empty array disappears in the outer flat, so a missing question or an answer without
      // choices leaves no gap.
      return read() ?? []
    } catch (error) {
      console.error('A stored message can’t be read:', error)
      return createBrokenMessage(role, data.chatId)
    }
  }
  // msgList counts only if historyList is missing; an empty historyList gives no messages. An
  // answer may be one object or an array, and [answer].flat() makes a list of either.
  return (data.historyList ?? data.msgList ?? []).flatMap(({ question, answer = [] }) =>
    [
      readAlone('user', () => question && toQuestion(question, data.chatId)),
      ...[answer].flat().map((one) => readAlone('assistant', () => toAnswer(one, data.chatId))),
    ].flat(),
  )
}

const asText = (id?: Id): string | undefined => (id === undefined ? undefined : String(id))
/**
 * Without a time the message gets the moment of conversion.
 */
const asDate = (time?: ServiceTime): Date => (time ? new Date(time) : new Date())

function toQuestion(question: HistoryQuestion, chatId: Id): EditorChatMessage {
  const { msgId, content: text = '', attachments = [], quote, instruction, articleImageUrl } = question
  return {
    id: asText(msgId) ?? generateMessageId(),
    role: 'user',
    type: classifyMessageType({ text, attachments, hasQuote: Boolean(quote) }),
    status: 'complete',
    timestamp: asDate(question.createTime),
    content: { text, attachments },
    metadata: {
      ...(quote && { quote }),
      ...(instruction && { instruction }),
      ...(articleImageUrl && { articleImageUrl }),
      messageId: asText(msgId),
      seqId: question.seqId,
      questionFrom: question.questionFrom,
      sourceApi: SOURCE,
      chatId,
    },
  }
}

function toAnswer(answer: HistoryAnswer, chatId: Id): EditorChatMessage | undefined {
  const [choice] = answer.choices ?? []
  if (!choice) return undefined
  const { contentType = 'text/plain', elapsedTime } = choice.content ?? {}
  const { type, content } = readChoice(choice)
  const { model, sid, seqId, replyType, protocolType, feedbackStatus, userSelect } = answer
  return {
    id: asText(answer.msgId) ?? generateMessageId(),
    role: 'assistant',
    type,
    status: 'complete',
    timestamp: asDate(answer.createTime),
    content,
    metadata: {
      model,
      sid,
      seqId,
      replyType,
      protocolType,
      feedbackStatus,
      userSelect,
      contentType,
      chatId,
      messageId: asText(answer.msgId),
      replyId: asText(answer.replyId),
      elapsedTime: elapsedTime || undefined,
      sourceApi: SOURCE,
      ui: { showThinking: Boolean(choice.thinking), enableMarkdown: contentType === 'text/markdown' },
    },
  }
}

function readChoice(choice: HistoryChoice): { type: MessageType; content: ChatContent } {
  const { attachments = [], thinking, search, toolCall } = choice
  const text = typeof choice.content?.content === 'string' ? choice.content.content : ''
  const isPicture = isLikelyImageUrl(text)
  // Must stay the same condition as in articleIn: then this attachment also supplies the article
  // between its introduction and summary.
  const structured = attachments.find(({ start, summary, content }) => content && (start || summary))
  const article = articleIn(choice, text)
  const picture = { url: text.trim(), alt: '生成的图片' }
  const [tool] = toolCall?.tools ?? []
  const searchResults = search?.searchResults
  // The first match wins. Search results together with an article are 'complex', either alone is
  // 'search' or 'article'. Thinking and tool calls decide the type only in the last case, but
  // their content is filled in below whatever the type.
  const type = isPicture
    ? 'image'
    : structured || (searchResults && article)
      ? 'complex'
      : searchResults
        ? 'search'
        : article
          ? 'article'
          : classifyMessageType({ text, attachments, hasThinking: Boolean(thinking), hasToolCall: Boolean(toolCall) })
  // Beside a picture or an article the text is left empty, also when the article came from an
  // attachment.
  return {
    type,
    content: {
      text: isPicture || article ? '' : text,
      attachments,
      ...(isPicture && { image: picture, images: [picture] }),
      ...(structured && { introduction: structured.start, summary: structured.summary }),
      ...(article && { article }),
      ...(thinking && { thinkingChain: readThinking(thinking) }),
      ...(searchResults && { search: { elapsedTime: search.elapsedTime, searchResults } }),
      ...(toolCall && {
        toolCall: {
          type: 'function',
          name: tool?.funcDef?.name ?? tool?.type ?? 'unknown',
          parameters: tool?.funcDef?.parameters ?? {},
          elapsedTime: toolCall.elapsedTime,
        },
      }),
    },
  }
}

function readThinking({ reason = '', elapsedTime = 0 }: NonNullable<HistoryChoice['thinking']>) {
  // The stored reason is one piece, so it becomes a single step whose time is also the total.
  return { steps: [{ step: 1, content: reason, reason, elapsedTime }], totalTime: elapsedTime }
}

/** An article stands between an introduction and a summary, is the answer itself, or a document attached to it. */
function articleIn({ content, attachments = [] }: HistoryChoice, text: string): ChatArticle | undefined {
  const structured = attachments.find((one) => one.content && (one.start || one.summary))
  if (structured) return toArticle(structured.title, structured.content)
  // Applies only beside some attachment, and to a Markdown text that begins with a first-level
  // heading: '# Plan' passes, '## Plan' doesn't, since a space must follow the first #. The
  // content keeps the heading.
  if (attachments.length > 0 && content?.contentType === 'text/markdown' && /^\s*#\s/.test(text))
    return toArticle(/^\s*#\s+(.*)/.exec(text)?.[1]?.trim(), text)
  const attached = attachments.find((one) => one.contentType?.toLowerCase() === 'text/markdown' && one.content)
  return attached && toArticle(attached.title || attached.fileName, attached.content)
}

const toArticle = (title = '', content = ''): ChatArticle => ({
  title: title || UNTITLED,
  content,
  isGenerating: false,
})
