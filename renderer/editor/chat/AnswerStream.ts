import type { Id } from '../../../shared/service/endpoint'
import type { ChatStreamEvent } from '../../../shared/service/editor'
import { EDITOR_ERROR } from '../service/EditorApiError'
import { applyStreamEvent, documentNamedBy, endThinking, isPending } from './applyStreamEvent'
import { COMPLETIONS_SOURCE, createErrorMessage, generateMessageId, UNTITLED } from './chatMessages'
import type { ChatContent, EditorChatMessage } from './EditorChatMessage'
import { type Part, type Tag, TaggedText } from './TaggedText'

/** Takes the article of an answer while it is written: an `OpenArticle`. */
export interface ArticleSink {
  streamTitle(title: string): void
  /** All of it so far. */
  streamText(markdown: string): void
  /** Without a text it was broken off. */
  endStream(markdown?: string, fileId?: string): unknown
}

export interface AnswerListeners {
  /** A message that is new or has changed; its id says which. */
  onMessage: (message: EditorChatMessage) => void
  article?: ArticleSink
}

const CUT_OFF = { code: String(EDITOR_ERROR.failed), message: '网络请求失败' }

/** One answer being given: turns its events into messages, and hands on the article that stands between tags. */
export class AnswerStream {
  private tagged = new TaggedText()
  /** The message that holds an article, and the tag that is open in it. */
  private structured?: { id: string; tag?: Tag; text: string }
  private article?: { title: string; text: string }
  /** The document that the service has made of the article. */
  private fileId?: string
  /** The last text was followed by an end event, or stands in or behind an article whose closing tag has come. */
  private isWhole = false
  /** The service has said why it goes no further. */
  private hasFailed = false

  constructor(
    private readonly chatId: Id,
    /** Ends with the question and the placeholder for its answer. */
    private messages: readonly EditorChatMessage[],
    private readonly listeners: AnswerListeners,
  ) {}

  take(event: ChatStreamEvent): void {
    const kind = event.event
    if (kind === 'thinking' || kind === 'file') this.apply(event)
    if (kind === 'file') this.fileId = documentNamedBy(event) ?? this.fileId
    // events of every kind may bring text
    if (event.content) this.write(kind === 'message' ? event : { ...event, event: 'message' })
    if (kind === 'error') {
      this.hasFailed = true
      this.apply(event)
    } else if (kind === 'message_end' || kind === 'terminate') {
      this.finishText(event)
      this.isWhole ||= !this.hasFailed
      this.fileId ??= documentNamedBy(event)
      this.apply(event)
    }
  }

  /**
   * The stream is over. One that closes in an orderly way before the answer is whole has failed, too.
   * @param failure why it broke
   * @returns whether the answer was given without a failure
   */
  end(failure = this.isWhole || this.hasFailed ? undefined : CUT_OFF): boolean {
    this.finish(this.isWhole)
    if (failure) this.fail(failure)
    return !failure
  }

  /** The user has stopped it: what has arrived stays in its messages. Only an article that is whole takes its file. */
  abort(): void {
    this.finish(this.isWhole && this.fileId !== undefined)
  }

  /** The card of an unfinished article opens no file, since that doesn't hold its text. */
  private finish(isWhole: boolean): void {
    this.finishText()
    this.completeMessages()
    const associatedFileId = isWhole ? this.fileId : undefined
    const answers = this.messages.filter((one) => one.role === 'assistant' && one.type !== 'error' && !isPending(one))
    const card = answers.findLast(({ content }) => content.article) ?? answers.at(-1)
    for (const message of answers)
      if ((message === card || !isWhole) && message.metadata.associatedFileId !== associatedFileId)
        this.put({ ...message, metadata: { ...message.metadata, associatedFileId } })
    if (this.article) void this.listeners.article?.endStream(isWhole ? this.article.text : undefined, associatedFileId)
    this.article = undefined
  }

  private get isInArticle(): boolean {
    const tag = this.structured?.tag
    return tag === 'article' || tag === 'resume'
  }

  private completeMessages(): void {
    for (const message of this.messages)
      if (message.status === 'thinking' || message.status === 'streaming')
        this.put({ ...endThinking(message), status: 'complete' })
  }

  private apply(event: ChatStreamEvent): void {
    const before = new Set(this.messages)
    this.messages = applyStreamEvent(event, this.messages)
    for (const message of this.messages) if (!before.has(message)) this.listeners.onMessage(message)
  }

  private put(message: EditorChatMessage): void {
    const isKnown = this.messages.some(({ id }) => id === message.id)
    this.messages = isKnown
      ? this.messages.map((one) => (one.id === message.id ? message : one))
      : [...this.messages, message]
    this.listeners.onMessage(message)
  }

  private fail({ code, message }: { code: string; message: string }): void {
    const error = createErrorMessage(message, this.chatId, code)
    const waiting = this.messages.findLast(isPending)
    this.put(waiting ? { ...error, id: waiting.id, metadata: { ...waiting.metadata, ...error.metadata } } : error)
  }

  private write(event: ChatStreamEvent): void {
    for (const part of this.tagged.add(event.content ?? '')) {
      const wasInArticle = this.isInArticle
      this.takePart(part, event)
      if (this.isInArticle || !this.article?.text) this.isWhole = false
      else if (wasInArticle && 'closes' in part) this.isWhole = true
    }
    this.showGrowth()
  }

  private takePart(part: Part, event?: ChatStreamEvent): void {
    // a summary alone is a mark of HTML
    if (!this.structured && 'opens' in part && part.opens !== 'summary') this.beginStructure(event)
    const { structured } = this
    if (!structured) {
      if (event) this.apply({ ...event, content: sourceOf(part) })
    } else if ('opens' in part) {
      this.closeTag()
      structured.tag = part.opens
    } else if ('closes' in part && part.closes === structured.tag) this.closeTag()
    else if (structured.tag) structured.text += structured.text ? sourceOf(part) : sourceOf(part).trimStart()
  }

  /** The answer turns out to hold an article: a message of its own shows it. */
  private beginStructure(event?: ChatStreamEvent): void {
    this.completeMessages()
    const waiting = this.messages.findLast(isPending)
    const message: EditorChatMessage = {
      id: waiting?.id ?? generateMessageId(),
      role: 'assistant',
      type: 'complex',
      status: 'streaming',
      timestamp: waiting?.timestamp ?? new Date(),
      content: { text: '', introduction: '', summary: '', article: { title: '', content: '', isGenerating: false } },
      metadata: {
        ...waiting?.metadata,
        sourceApi: COMPLETIONS_SOURCE,
        model: event?.modelName,
        chatId: this.chatId,
        messageId: event?.messageId === undefined ? undefined : String(event.messageId),
        associatedFileId: this.fileId,
      },
    }
    this.structured = { id: message.id, text: '' }
    this.put(message)
  }

  /** The text between two tags is whole. */
  private closeTag(): void {
    const { structured } = this
    if (!structured) return
    const { tag } = structured
    const text = structured.text.trim()
    Object.assign(structured, { tag: undefined, text: '' })
    if (!tag || !text) return
    if (tag === 'title') {
      this.article = { text: '', ...this.article, title: text }
      this.listeners.article?.streamTitle(text)
      this.change((content) => ({ article: { content: '', ...content.article, title: text, isGenerating: true } }))
    } else if (tag === 'article' || tag === 'resume') {
      this.growArticle(text)
      this.change(() => ({ article: this.shownArticle(false) }))
    } else this.change(() => (tag === 'summary' ? { summary: text } : { introduction: text }))
  }

  private growArticle(text: string): void {
    if (text === this.article?.text) return
    this.article = { title: '', ...this.article, text }
    this.listeners.article?.streamText(text)
  }

  private shownArticle(isGenerating: boolean) {
    const { title = '', text = '' } = this.article ?? {}
    return { title: title || UNTITLED, content: text, isGenerating }
  }

  /** The document shows the article as it grows; its message only says that it does. */
  private showGrowth(): void {
    // untouched, since reading the whole text at each word would take longer than all the rest
    const { text = '' } = this.structured ?? {}
    if (this.isInArticle && text) this.growArticle(text)
  }

  private change(changes: (content: ChatContent) => Partial<ChatContent>): void {
    const message = this.messages.find(({ id }) => id === this.structured?.id)
    if (message) this.put({ ...message, content: { ...message.content, ...changes(message.content) } })
  }

  /** No more text comes: what was held back is text, and the open tag ends here. */
  private finishText(event?: ChatStreamEvent): void {
    for (const part of this.tagged.add('', true)) this.takePart(part, event && { ...event, event: 'message' })
    const { structured } = this
    if (structured && this.tagged.isInCode) {
      // a fence that never ended has hidden the tags behind it
      const { text } = structured
      structured.text = ''
      for (const part of new TaggedText(false).add(text, true)) this.takePart(part)
    }
    this.closeTag()
    this.tagged = new TaggedText()
    const message = this.messages.find(({ id }) => id === structured?.id)
    this.structured = undefined
    if (!message) return
    const article = message.content.article && { ...message.content.article, isGenerating: false }
    this.put({ ...message, status: 'complete', content: { ...message.content, article } })
  }
}

function sourceOf(part: Part): string {
  if ('text' in part) return part.text
  return 'opens' in part ? `<${part.opens}>` : `</${part.closes}>`
}
