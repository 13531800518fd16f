/*
 * Sends passages to the chat service to be rewritten and keeps a record of how it went. Polishing,
 * expanding, compressing and restyling only write an instruction and go through rewriteText, which
 * builds the prompt, lets gatherAnswer collect the streamed answer, and remembers an entry whether
 * that worked or not. Several texts take the same way one by one. The history lives in the
 * instance's memory, and the success rate is worked out from it.
 */
import type { Id } from '../../../shared/service/endpoint'
import type { ChatApiService } from '../chat/ChatApiService'
import { type AnswerHooks, gatherAnswer } from './gatherAnswer'

export interface RewriteTextOptions extends AnswerHooks {
  instruction?: string
  /** In place of the prompt that is written from the instruction. */
  userInput?: string
  /** The whole text that the passage is taken from. */
  fullContent?: string
  capabilities?: string[]
  preserveFormat?: boolean
}

export interface RewriteHistoryEntry {
  originalContent: string
  rewrittenContent: string
  instruction: string
  /** In milliseconds. */
  timestamp: number
  success: boolean
  error?: string
}

const MOST_ENTRIES = 100
const PAUSE_MS = 1_000

/** Has texts rewritten, and remembers what came of it. */
export class RewriteService {
  /** The newest first. */
  private results: RewriteHistoryEntry[] = []
  /**
   * Counts failures, too, and goes on past MOST_ENTRIES: after 120 calls it is 120, while 100
   * entries are kept.
   */
  private totalRewrites = 0

  constructor(
    private readonly chat: Pick<ChatApiService, 'sendRewriteRequest'>,
    private readonly pauseMs = PAUSE_MS,
  ) {}

  async rewriteText(text: string, chatId: Id, options: RewriteTextOptions = {}): Promise<string> {
    const { instruction = '', userInput, fullContent, capabilities, preserveFormat, ...hooks } = options
    // An empty userInput counts as none. The history keeps the instruction, not the prompt that
    // was sent.
    const content = userInput || this.buildRewritePrompt(text, { instruction, preserveFormat })
    const passage = { content, instruction, quote: text, fullText: fullContent || text, chatId }
    // Made before the request, so the time is that of the asking, not of the answer.
    const entry = { originalContent: text, instruction, timestamp: Date.now() }
    try {
      const rewrittenContent = await gatherAnswer(
        (onEvent) => this.chat.sendRewriteRequest(passage, { ...(capabilities && { capabilities }), onEvent }),
        hooks,
        '重写失败',
      )
      this.remember({ ...entry, rewrittenContent, success: true })
      return rewrittenContent
    } catch (error) {
      // gatherAnswer turns whatever was thrown into an Error, so there is a message to keep.
      this.remember({ ...entry, rewrittenContent: '', success: false, error: (error as Error).message })
      throw error
    }
  }

  /** One after another. What fails stays as it was, unless all do. */
  async rewriteMultiple(texts: readonly string[], chatId: Id, options?: RewriteTextOptions): Promise<string[]> {
    const results: string[] = []
    const errors: unknown[] = []
    for (const [index, text] of texts.entries()) {
      try {
        results.push(await this.rewriteText(text, chatId, options))
        if (index < texts.length - 1) await new Promise((resolve) => setTimeout(resolve, this.pauseMs))
      } catch (error) {
        // The text itself fills the gap, so that results and texts keep the same indexes.
        results.push(text)
        errors.push(error)
      }
    }
    // The first error stands for all. An empty list has no errors and gives an empty array.
    if (errors.length > 0 && errors.length === texts.length) throw errors[0]
    return results
  }

  polishText(text: string, chatId: Id, options?: RewriteTextOptions): Promise<string> {
    return this.follow('请润色这段文字，使其更加流畅、准确、优雅，保持原意不变', text, chatId, options)
  }

  expandText(text: string, chatId: Id, length?: number, options?: RewriteTextOptions): Promise<string> {
    // A length of 0 counts as none, and so it does when compressing.
    const instruction = length
      ? `请扩展这段文字到大约${length}字，增加更多细节和描述，保持逻辑清晰`
      : '请扩展这段文字，增加更多细节和描述，使内容更加丰富完整'
    return this.follow(instruction, text, chatId, options)
  }

  compressText(text: string, chatId: Id, length?: number, options?: RewriteTextOptions): Promise<string> {
    const instruction = length
      ? `请将这段文字压缩到大约${length}字，保留核心信息和主要观点`
      : '请精简这段文字，去除冗余内容，保留核心信息'
    return this.follow(instruction, text, chatId, options)
  }

  changeStyle(text: string, style: string, chatId: Id, options?: RewriteTextOptions): Promise<string> {
    return this.follow(`请将这段文字改写为${style}风格，保持内容和逻辑不变`, text, chatId, options)
  }

  buildRewritePrompt(text: string, { instruction = '', preserveFormat }: RewriteTextOptions): string {
    const format = preserveFormat ? ['要求：保持原有的格式和结构'] : []
    const parts = [
      '请按照以下指令重写这段内容：',
      `指令：${instruction}`,
      ...format,
      `原文内容：\n${text}`,
      '请开始重写：',
    ]
    return parts.join('\n\n')
  }

  getHistory() {
    // The array is a copy, so sorting or cutting it leaves the history alone; the entries in it
    // are the same objects.
    return { results: [...this.results], totalRewrites: this.totalRewrites }
  }

  /** Of what is remembered, in percent. */
  getSuccessRate(): number {
    const successes = this.results.filter(({ success }) => success).length
    // This also keeps an empty history from dividing 0 by 0. With 2 successes among 3 entries it
    // gives about 66.7.
    return successes === 0 ? 0 : (successes / this.results.length) * 100
  }

  getLatestResult(): RewriteHistoryEntry | undefined {
    return this.results[0]
  }

  clearHistory(): void {
    this.results = []
    this.totalRewrites = 0
  }

  private follow(instruction: string, text: string, chatId: Id, options?: RewriteTextOptions): Promise<string> {
    // The instruction comes last to win over one in the options; a userInput among them still
    // takes the place of the whole prompt.
    return this.rewriteText(text, chatId, { ...options, instruction })
  }

  private remember(entry: RewriteHistoryEntry): void {
    // The 101st entry pushes out the oldest.
    this.results = [entry, ...this.results].slice(0, MOST_ENTRIES)
    this.totalRewrites++
  }
}
