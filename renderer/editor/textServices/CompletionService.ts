import type { Id } from '../../../shared/service/endpoint'
import type { ChatApiService } from '../chat/ChatApiService'
import { type AnswerHooks, gatherAnswer } from './gatherAnswer'

export interface CompletionContext {
  beforeCursor: string
  afterCursor: string
  currentLine?: string
  documentType?: 'markdown' | 'code' | 'text' | 'email'
  language?: string
  selection?: string
  documentContent?: string
  documentLength?: number
}

interface CompletionCacheEntry {
  suggestion: string
  /** From 0 to 1. */
  confidence: number
  /** What stood before the cursor. */
  context: string
  timestamp: number
}

const CACHE_MS = 60_000
const NEAR = 500
const TONES: Record<string, string> = { business: '商务', formal: '正式' }

/** Proposes how a text goes on. */
export class CompletionService {
  private readonly cache = new Map<string, CompletionCacheEntry>()
  private debounceMs = 500
  private lastCompletionTime = 0

  constructor(private readonly chat: Pick<ChatApiService, 'sendSimpleMessage'>) {}

  /** Empty when it was asked just before. */
  async completeText(context: CompletionContext, chatId: Id, hooks: AnswerHooks = {}): Promise<string> {
    const now = Date.now()
    if (now - this.lastCompletionTime < this.debounceMs) return ''
    this.lastCompletionTime = now
    const key = JSON.stringify([context.beforeCursor.slice(-100), context.documentType, context.language])
    const known = this.cache.get(key)
    if (known && now - known.timestamp < CACHE_MS) {
      hooks.onComplete?.(known.suggestion)
      return known.suggestion
    }
    const suggestion = await this.ask(this.buildCompletionPrompt(context), chatId, ['fast_completion'], hooks)
    const confidence = this.calculateConfidence(suggestion, context)
    for (const [old, { timestamp }] of this.cache) if (now - timestamp >= CACHE_MS) this.cache.delete(old)
    this.cache.set(key, { suggestion, confidence, context: context.beforeCursor, timestamp: Date.now() })
    return suggestion
  }

  completeCode(text: string, language: string, offset: number, chatId: Id, hooks?: AnswerHooks): Promise<string> {
    return this.completeText({ ...splitAt(text, offset), documentType: 'code', language }, chatId, hooks)
  }

  completeEmail(text: string, offset: number, tone: string, chatId: Id, hooks?: AnswerHooks): Promise<string> {
    const prompt = this.buildCompletionPrompt({ ...splitAt(text, offset), documentType: 'email' })
    const manner = `请注意：这是一封${TONES[tone] ?? '日常'}邮件，请保持相应的语调和格式。`
    return this.ask(`${prompt}\n\n${manner}`, chatId, ['email_writing', 'tone_adjustment'], hooks)
  }

  async getCompletionSuggestions(
    context: CompletionContext,
    chatId: Id,
    count = 3,
    hooks?: AnswerHooks,
  ): Promise<string[]> {
    const prompt = `${this.buildCompletionPrompt(context)}\n\n请提供${count}个不同的补全建议，用"---"分隔：`
    const answer = await this.ask(prompt, chatId, ['multiple_suggestions'], hooks)
    const suggestions = answer.split('---').map((part) => part.trim())
    return suggestions.filter(Boolean).slice(0, count)
  }

  buildCompletionPrompt({ beforeCursor, afterCursor, documentType, language = '' }: CompletionContext): string {
    const names = { markdown: 'Markdown文档', code: `${language}代码`, text: '纯文本', email: '邮件内容' }
    return [
      '请根据上下文智能补全以下内容：',
      ...(documentType ? [`文档类型：${names[documentType]}`] : []),
      `已有内容：\n\`\`\`\n${beforeCursor.slice(-NEAR)}\n\`\`\``,
      ...(afterCursor ? [`后续内容：\n\`\`\`\n${afterCursor.slice(0, NEAR)}\n\`\`\``] : []),
      '请提供自然、连贯的补全内容。只返回补全部分，不要重复已有内容：',
    ].join('\n\n')
  }

  calculateConfidence(suggestion: string, { documentType }: Pick<CompletionContext, 'documentType'>): number {
    const hasLength = suggestion.length >= 10 && suggestion.length <= 100
    const hasBlock = documentType === 'code' && suggestion.includes('{') && suggestion.includes('}')
    const tenths = 5 + (hasLength ? 2 : 0) + (hasBlock ? 1 : 0) + (/[.;}]$/.test(suggestion) ? 1 : 0)
    return tenths / 10
  }

  clearCache(): void {
    this.cache.clear()
  }

  setDebounceDelay(milliseconds: number): void {
    this.debounceMs = Math.min(2_000, Math.max(100, milliseconds))
  }

  getCacheStats() {
    const { lastCompletionTime, debounceMs } = this
    return { size: this.cache.size, hitRate: 0, lastCompletionTime, debounceMs }
  }

  private ask(prompt: string, chatId: Id, capabilities: string[], hooks: AnswerHooks = {}): Promise<string> {
    const send = (onEvent: Parameters<Parameters<typeof gatherAnswer>[0]>[0]): Promise<void> =>
      this.chat.sendSimpleMessage(prompt, chatId, { capabilities, onEvent })
    return gatherAnswer(send, hooks, '补全失败')
  }
}

/** What stands around a place of a text. */
export function splitAt(text: string, offset: number) {
  const beforeCursor = text.slice(0, offset)
  const currentLine = text.split('\n')[beforeCursor.split('\n').length - 1] ?? ''
  return { beforeCursor, afterCursor: text.slice(offset), currentLine }
}
