import { createStore } from 'zustand/vanilla'
import type { Id } from '../../../shared/service/endpoint'
import type { ChatCompletionRequest } from '../../../shared/service/editor'
import type { ArticleSink } from '../chat/AnswerStream'
import { isPending } from '../chat/applyStreamEvent'
import type { ChatApiService } from '../chat/ChatApiService'
import { createUserMessage } from '../chat/chatMessages'
import type { ChatAttachment, EditorChatMessage } from '../chat/EditorChatMessage'
import type { OpenArticle } from '../document/OpenArticle'
import { chatMessageCache } from './chatMessageCache'
import {
  findEditorFileId,
  findExchange,
  joinHistory,
  type Messages,
  putMessage,
  settleMessages,
  stopMessage,
} from './messageList'

/** What is asked, and what goes along with it. */
export interface Question extends Pick<
  ChatCompletionRequest,
  'quote' | 'fullText' | 'capabilities' | 'instruction' | 'articleImageUrl' | 'size'
> {
  text: string
  attachments?: ChatAttachment[]
}

export interface EditorChatState {
  messages: Messages
  /** Where the stored conversation is. */
  history: 'loading' | 'there' | 'failed'
  chatName?: string
  /** One answer at a time, whoever has asked. */
  isAnswering: boolean
  /** An answer has begun an article before the document was there. */
  hasBegunArticle: boolean
}

type Article = Pick<
  OpenArticle,
  'streamTitle' | 'streamText' | 'endStream' | 'open' | 'suggest' | 'readAgain' | 'noteQuestion' | 'offerKept' | 'state'
>

interface EditorChatOptions {
  chatId: Id
  /** The answer that it is about: a chat has a conversation here for each. */
  sid?: string
  service: Pick<ChatApiService, 'getChatHistory' | 'sendMessage'>
}

/** The conversation beside the document. */
export class EditorChat {
  readonly store
  readonly chatId: Id
  private answer?: AbortController
  /** It may come after an answer has begun, and go before that ends. */
  private article?: Article
  /** What answers have written before it came. */
  private missed: ((article: Article) => unknown)[] = []
  /** The user has chosen a document: the history no longer decides. */
  private isChosen = false
  private isDisposed = false
  private readText = (): string => ''
  private noteQuestion = (_isAbout: boolean): unknown => undefined
  /** What was there before anything was asked here. */
  private before: Messages

  constructor(private readonly options: EditorChatOptions) {
    const { chatId } = options
    this.chatId = chatId
    this.before = chatMessageCache.get(this.key) ?? []
    this.store = createStore<EditorChatState>(() => ({
      messages: this.before,
      history: chatId ? 'loading' : 'there',
      isAnswering: false,
      hasBegunArticle: false,
    }))
  }

  /** What is kept of it while it is closed. */
  get key(): string {
    return `${this.chatId} ${this.options.sid ?? ''}`
  }

  get state(): EditorChatState {
    return this.store.getState()
  }

  async load(): Promise<void> {
    if (!this.chatId) return
    this.store.setState({ history: 'loading' })
    const { success, messages, chatName } = await this.options.service.getChatHistory(this.chatId)
    if (!success) return this.store.setState({ history: 'failed' })
    const joined = joinHistory(messages, this.state.messages, this.before)
    this.before = messages
    this.store.setState({ history: 'there', chatName, messages: joined })
    this.showNewest()
  }

  /**
   * The document is there: it shows what the conversation wrote last, and takes what it will write.
   * @param readText goes along with each question
   * @param noteQuestion hears of each, and whether a passage or a picture goes with it
   */
  writeInto(article: Article, readText: () => string, noteQuestion = this.noteQuestion): void {
    this.article = article
    this.readText = readText
    this.noteQuestion = noteQuestion
    article.offerKept()
    for (const step of this.missed.splice(0)) step(article)
    this.showNewest()
  }

  /** Shows a document that the conversation has made. */
  show(fileId: string): void {
    this.isChosen = true
    this.open(fileId)
  }

  private open(fileId: string): void {
    if (this.article?.state.fileId === fileId) void this.article.readAgain()
    else void this.article?.open(fileId)
  }

  private showNewest(): void {
    const fileId = findEditorFileId(this.state.messages)
    if (fileId && !this.isChosen) this.article?.suggest(fileId)
  }

  private write(step: (article: Article) => unknown): void {
    if (this.article) return void step(this.article)
    this.missed.push(step)
    if (!this.state.hasBegunArticle) this.store.setState({ hasBegunArticle: true })
  }

  /** Answers why nothing was asked, or null. Everything after that is told in the list. */
  ask(question: Question): string | null {
    const { text, quote, instruction, attachments, articleImageUrl, size } = question
    if (!this.chatId) return '聊天ID不能为空'
    if (!text.trim() && !quote && !instruction) return '消息内容不能为空'
    if (this.state.isAnswering) return BUSY
    const message = createUserMessage(text, this.chatId, { quote, instruction, attachments, articleImageUrl })
    const { fullText = this.readText(), capabilities } = question
    Object.assign(message.metadata, { size, unanswered: { fullText, capabilities } })
    this.put(message)
    this.noteQuestion(Boolean(quote || articleImageUrl))
    void this.give(message, createPlaceholder(this.chatId), { ...question, fullText })
    return null
  }

  /** Gives an answer anew. The old one stays until the new one begins. */
  regenerate(answerId: string): string | null {
    if (this.state.isAnswering) return BUSY
    const exchange = findExchange(this.state.messages, answerId)
    if (!exchange) return null
    const { question, answer } = exchange
    const { text = '', attachments } = question.content
    const { quote, instruction, articleImageUrl, size, unanswered } = question.metadata
    // the service knows nothing of a question that never reached it
    const along = unanswered && { ...unanswered, fullText: this.readText() || unanswered.fullText }
    const again = { text, attachments, quote, instruction, articleImageUrl, size, ...along }
    void this.give(question, createPlaceholder(this.chatId, answer.at(-1)), again, answer)
    return null
  }

  stop(): void {
    this.answer?.abort()
  }

  /** Adds a message at the end, or changes it where it stands. */
  put(message: EditorChatMessage, behind?: string): void {
    this.store.setState({ messages: putMessage(this.state.messages, message, behind) })
  }

  remove(ids: readonly string[]): void {
    this.store.setState({ messages: this.state.messages.filter(({ id }) => !ids.includes(id)) })
  }

  /** The editor goes. */
  dispose(): void {
    this.article = undefined
    this.isDisposed = true
    this.stop()
    this.remember()
  }

  private remember(): void {
    chatMessageCache.set(this.key, settleMessages(this.state.messages))
  }

  /** @param old gives way to the new answer; to a failure only the failures in it do */
  private async give(asked: EditorChatMessage, row: EditorChatMessage, question: Question, old: Messages = []) {
    const answer = (this.answer = new AbortController())
    const { requestId, unanswered } = asked.metadata
    const flushMessage = !unanswered
    const given = new Map<string, EditorChatMessage>()
    const take = (message: EditorChatMessage): void => {
      if (message.role === 'user') return
      if (old.length > 0 && !isPending(message)) {
        const replaced = old.filter(({ type }) => message.type !== 'error' || type === 'error')
        this.remove(replaced.map(({ id }) => id))
        old = old.filter((one) => !replaced.includes(one))
      }
      // only messages that are made of the service's events name their source
      if (asked.metadata.unanswered && message.metadata.sourceApi) {
        asked = { ...asked, metadata: { ...asked.metadata, unanswered: undefined } }
        this.put(asked)
      }
      this.put(message, [...given.keys()].at(-1))
      given.set(message.id, message)
    }
    let hasWritten = false
    const article: ArticleSink = {
      streamTitle: (title) => this.write((one) => one.streamTitle(title)),
      streamText: (markdown) => this.write((one) => one.streamText(markdown)),
      endStream: (markdown, fileId) => {
        hasWritten = true
        this.write((one) => one.endStream(markdown, fileId))
      },
    }
    this.put(row, old.at(-1)?.id ?? asked.id)
    given.set(row.id, row)
    this.store.setState({ isAnswering: true })
    this.article?.noteQuestion()
    await this.options.service.sendMessage(
      { ...requestFor(question, this.chatId), requestId, flushMessage },
      { currentMessages: [asked, row], onMessage: take, article, abortSignal: answer.signal },
    )
    if (answer.signal.aborted) this.endStopped([...given.values()])
    else if (!hasWritten) this.showMade([...given.values()])
    this.store.setState({ isAnswering: false })
    if (this.isDisposed) this.remember() // only now its message holds what had arrived of an article
  }

  /** An answer may make a document without writing it here. */
  private showMade(given: Messages): void {
    const fileId = findEditorFileId(given)
    if (fileId) this.open(fileId)
  }

  private endStopped(given: Messages): void {
    const last = given.findLast((message) => message.role === 'assistant' && !isPending(message))
    for (const message of given)
      if (isPending(message)) this.remove([message.id])
      else if (message === last) this.put(stopMessage(message) ?? message)
  }
}

export const BUSY = '消息正在生成中，请稍候...'

/** Until then no sheet is shown: an empty one would be taken for the document. An article needs one in any case. */
export const knowsDocument = ({ history, hasBegunArticle, messages }: EditorChatState): boolean =>
  history === 'there' || hasBegunArticle || findEditorFileId(messages) !== null

function requestFor(question: Question, chatId: Id): ChatCompletionRequest {
  const { text, quote = '', fullText = '', instruction = '', capabilities = [], attachments = [], ...rest } = question
  return {
    uid: 0,
    ...rest,
    chatId,
    content: text,
    quote,
    fullText,
    instruction,
    capabilities,
    ...(((quote && !instruction) || instruction === '全局润色') && { modelSequence: 1 }),
    attachments: attachments.map(({ fileId = '', contentType = '', fileName = '', url = '' }) => ({
      fileId,
      contentType,
      fileName,
      url,
    })),
  }
}

/** Stands for an answer until it begins. @param old the one that it replaces */
function createPlaceholder(chatId: Id, old?: EditorChatMessage): EditorChatMessage {
  const type = old?.type === 'image' ? 'image' : 'text'
  return {
    id: `placeholder_${crypto.randomUUID()}`,
    role: 'assistant',
    type,
    status: 'pending',
    timestamp: new Date(),
    content: { text: '' },
    metadata: { chatId, ...(old && { regenerateFrom: old.id, messageType: type }) },
  }
}
