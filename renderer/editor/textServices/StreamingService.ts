/*
 * Turns streams of differently shaped chunks into one text and reports it while it grows.
 * processStream looks up a processor by name, asks it about each chunk for an error, for text and
 * for the end, and hands the text to a Batches object made for that one call. Batches holds pieces
 * back until enough has come, then calls onProgress with the text so far and the part not told
 * yet. A separate generator goes the other way and cuts a finished text into timed pieces.
 */
import type { ChatStreamEvent } from '../../../shared/service/editor'

export interface StreamChunk {
  content: string
  delta: string
  /**
   * False in all that the processors and batches here make; the end is told by onComplete instead.
   */
  finished: boolean
  metadata?: unknown
}

/** Knows what one kind of chunk means. */
export interface StreamProcessor {
  process: (chunk: unknown) => StreamChunk | null
  isComplete: (chunk: unknown) => boolean
  extractContent: (chunk: unknown) => string
  extractError: (chunk: unknown) => Error | null
}

type Fields = Record<string, unknown>
/**
 * Lets chunks of unknown type be destructured: null, strings and numbers give an empty object, so
 * their fields are undefined.
 */
const fieldsOf = (value: unknown): Fields => (typeof value === 'object' && value !== null ? (value as Fields) : {})

export const ChatStreamProcessor: StreamProcessor = {
  process: (chunk) => {
    const { event, content = '', thinking, messageId } = fieldsOf(chunk) as Partial<ChatStreamEvent>
    const said = event === 'message' ? content : ''
    // A thinking event passes with empty content, its thought in the metadata, and so adds nothing
    // to the text.
    if (!said && !(event === 'thinking' && thinking)) return null
    return { content: said, delta: said, finished: false, metadata: { messageId, event, thinking } }
  },
  isComplete: (chunk) => ['message_end', 'terminate'].includes(String(fieldsOf(chunk).event)),
  // Wrapped in a function because textIn is a const further down: naming it directly would read it
  // before it is set.
  extractContent: (chunk) => textIn(chunk),
  extractError: (chunk) => {
    const { event, errorMsg } = fieldsOf(chunk)
    return event === 'error' && typeof errorMsg === 'string' && errorMsg ? new Error(errorMsg) : null
  },
}

const textIn = (value: unknown): string => {
  const { content } = fieldsOf(value)
  return typeof content === 'string' ? content : ''
}

export const GenericStreamProcessor: StreamProcessor = {
  process: (chunk) => {
    const content = GenericStreamProcessor.extractContent(chunk)
    return content ? { content, delta: content, finished: false, metadata: chunk } : null
  },
  isComplete: (chunk) => fieldsOf(chunk).done === true || fieldsOf(chunk).finished === true,
  extractContent: (chunk) => {
    if (typeof chunk === 'string') return chunk
    const { delta, choices } = fieldsOf(chunk)
    // The first place with text wins: the chunk itself, its content, its delta, then its first
    // choice. { choices: [{ delta: { content: '一' } }] } gives '一'; without choices, first is
    // undefined and gives ''.
    const [first] = Array.isArray(choices) ? (choices as unknown[]) : []
    return textIn(chunk) || textIn(delta) || textIn(fieldsOf(first).delta)
  },
  extractError: (chunk) => {
    const { error } = fieldsOf(chunk)
    if (!error) return null
    const { message } = fieldsOf(error)
    // Both { error: { message: 'x' } } and { error: 'x' } give 'x'; other forms are told as JSON.
    return new Error(typeof message === 'string' ? message : typeof error === 'string' ? error : JSON.stringify(error))
  },
}

interface StreamOptions {
  /** Progress is told once so much time has passed, or so many characters have come. */
  flushInterval?: number
  bufferSize?: number
  /**
   * Milliseconds from reaching either limit to the telling; a piece that comes meanwhile starts
   * the wait again.
   */
  debounceMs?: number
  onProgress?: (chunk: StreamChunk) => void
  onComplete?: (text: string) => void
  onError?: (error: Error) => void
}

interface TextOptions {
  chunkSize?: number
  intervalMs?: number
  onChunk?: (piece: string, isLast: boolean) => void
}

/** Reads streams of many kinds, and tells their progress in batches. */
export class StreamingService {
  private readonly processors = new Map<string, StreamProcessor>([
    ['chat', ChatStreamProcessor],
    ['generic', GenericStreamProcessor],
  ])

  registerProcessor(name: string, processor: StreamProcessor): void {
    // A name that is taken gets the new processor, the built-in ones included.
    this.processors.set(name, processor)
  }

  getRegisteredProcessors(): string[] {
    return [...this.processors.keys()]
  }

  async processStream(source: AsyncIterable<unknown>, name = 'generic', options: StreamOptions = {}): Promise<string> {
    const { onComplete, onError } = options
    const batches = new Batches(options)
    try {
      const processor = this.processors.get(name)
      // Thrown inside the try, so that onError hears of an unknown name, too.
      if (!processor) throw new Error(`未找到处理器: ${name}`)
      for await (const chunk of source) {
        const error = processor.extractError(chunk)
        const result = error ? null : processor.process(chunk)
        // A chunk with an error is neither processed nor taken for the end; reading goes on after
        // it.
        if (error) onError?.(error)
        if (result) batches.add(result.delta || result.content)
        // Asked after the text was added, so a last chunk like { content: 'x', done: true } still
        // counts. Breaking off also closes the source.
        if (!error && processor.isComplete(chunk)) break
      }
    } catch (error) {
      // Without this a waiting timer could still tell progress after the error.
      batches.cancel()
      const told = error instanceof Error ? error : new Error('流式处理失败')
      onError?.(told)
      throw told
    }
    // Tells what is left in the batch before onComplete, however small it is.
    batches.flush()
    onComplete?.(batches.text)
    return batches.text
  }

  async *createTextStreamer(text: string, { chunkSize = 10, intervalMs = 50, onChunk }: TextOptions = {}) {
    for (let from = 0; from < text.length; from += chunkSize) {
      // With 25 characters and a size of 10 the pieces start at 0, 10 and 20, and the last is
      // known by 20 + 10 >= 25. An empty text yields nothing. The size must be above 0, or the
      // loop would not move on.
      const isLast = from + chunkSize >= text.length
      const piece = text.slice(from, from + chunkSize)
      onChunk?.(piece, isLast)
      yield piece
      if (!isLast) await new Promise((resolve) => setTimeout(resolve, intervalMs))
    }
  }
}

class Batches {
  text = ''
  private batch = ''
  private flushed = Date.now()
  private timer?: ReturnType<typeof setTimeout>

  constructor(private readonly options: StreamOptions) {}

  add(piece: string): void {
    const { flushInterval = 300, bufferSize = 50, debounceMs = 16 } = this.options
    this.text += piece
    this.batch += piece
    // Time is looked at only when a piece comes: a small batch in a silent stream waits for the
    // next piece or for the final flush.
    if (this.batch.length < bufferSize && Date.now() - this.flushed < flushInterval) return
    this.cancel()
    this.timer = setTimeout(() => this.flush(), debounceMs)
  }

  flush(): void {
    this.cancel()
    if (!this.batch) return
    const delta = this.batch
    // Emptied before the callback runs, so that no piece is told twice.
    this.batch = ''
    this.flushed = Date.now()
    this.options.onProgress?.({ content: this.text, delta, finished: false })
  }

  cancel(): void {
    clearTimeout(this.timer)
  }
}
