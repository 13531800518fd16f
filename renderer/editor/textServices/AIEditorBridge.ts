import type { Id } from '../../../shared/service/endpoint'
import { type Passage, PASSAGE_GONE } from '../document/edits'
import type { ChatService } from './ChatService'
import type { CompletionService } from './CompletionService'
import type { EditorService } from './EditorService'
import type { RewriteService } from './RewriteService'

export interface AICommand {
  type: 'rewrite' | 'complete' | 'chat' | 'expand' | 'compress' | 'translate' | 'summarize'
  instruction?: string
  targetLength?: number
  targetLanguage?: string
}

export interface AIEditResult {
  success: boolean
  originalText: string
  newText: string
  command: AICommand
  /** In milliseconds. */
  timestamp: number
  error?: string
}

export interface AIEditorOptions {
  chatId: Id
  enableRealTimeCompletion?: boolean
  /** The results of "rewrite", "complete" and "chat" are written while they come. */
  enableStreamingInsert?: boolean
  /** In milliseconds. */
  completionDelay?: number
}

export interface BridgeServices {
  editorService: EditorService
  chatService: Pick<ChatService, 'sendMessage'>
  rewriteService: Pick<RewriteService, 'rewriteText' | 'expandText' | 'compressText'>
  completionService: Pick<CompletionService, 'completeText'>
}

/** Hears all of a text that has come so far. */
type Progress = (text: string) => void

const MOST_RESULTS = 100
const LEAST_CONTEXT = 10

/** What a command without a selection asks for. */
const NEEDS: Partial<Record<AICommand['type'], string>> = {
  rewrite: '请选择要重写的文本',
  expand: '请选择要扩展的文本',
  compress: '请选择要压缩的文本',
  translate: '请选择要翻译的文本',
  summarize: '请选择要总结的文本',
}

/** Runs the assistant's commands on the document, one at a time. */
export class AIEditorBridge {
  /** The newest first. */
  private results: AIEditResult[] = []
  private isProcessing = false
  private timer?: ReturnType<typeof setTimeout>
  private readonly handleUpdate = (): void => this.waitForPause()

  constructor(
    private readonly services: BridgeServices,
    private options: AIEditorOptions,
  ) {
    services.editorService.on('update', this.handleUpdate)
  }

  async executeAICommand(command: AICommand): Promise<AIEditResult> {
    if (this.isProcessing) throw new Error('AI操作正在进行中，请稍候')
    const { editorService } = this.services
    const timestamp = Date.now()
    this.isProcessing = true
    try {
      const result = { success: true, command, timestamp, ...(await this.run(command)) }
      this.results = [result, ...this.results].slice(0, MOST_RESULTS)
      return result
    } catch (error) {
      const originalText = editorService.getEditor() ? editorService.getSelectedText() || editorService.getText() : ''
      const reason = (error instanceof Error && error.message) || '未知错误'
      this.results = [{ success: false, originalText, newText: '', command, timestamp, error: reason }, ...this.results]
      throw error
    } finally {
      this.isProcessing = false
    }
  }

  async rewriteSelectedText(instruction: string): Promise<AIEditResult> {
    if (!this.services.editorService.hasSelection()) throw new Error('请先选择要重写的文本')
    return this.executeAICommand({ type: 'rewrite', instruction })
  }

  async completeAtCursor(): Promise<AIEditResult> {
    if (!this.services.editorService.getContext().beforeCursor) throw new Error('光标前没有内容可以补全')
    return this.executeAICommand({ type: 'complete' })
  }

  chatToEditor(instruction: string): Promise<AIEditResult> {
    return this.executeAICommand({ type: 'chat', instruction })
  }

  getEditHistory(): AIEditResult[] {
    return [...this.results]
  }

  clearEditHistory(): void {
    this.results = []
  }

  getStats() {
    const totalEdits = this.results.length
    const successCount = this.results.filter(({ success }) => success).length
    const { isProcessing, options } = this
    const successRate = totalEdits === 0 ? 0 : (successCount / totalEdits) * 100
    return { totalEdits, successCount, errorCount: totalEdits - successCount, successRate, isProcessing, options }
  }

  updateOptions(options: Partial<AIEditorOptions>): void {
    this.options = { ...this.options, ...options }
  }

  destroy(): void {
    clearTimeout(this.timer)
    this.services.editorService.off('update', this.handleUpdate)
    this.clearEditHistory()
  }

  private async run(command: AICommand): Promise<Pick<AIEditResult, 'originalText' | 'newText'>> {
    const { editorService, chatService, completionService } = this.services
    const { chatId } = this.options
    const { type, instruction = '' } = command
    if (type === 'chat' || type === 'complete') {
      const context = editorService.getContext()
      const newText = await this.write(editorService.rememberCursor(), (onProgress) =>
        type === 'chat'
          ? chatService.sendMessage(instruction, chatId, { onStream: onProgress })
          : completionService.completeText(context, chatId, { onProgress }),
      )
      return { originalText: type === 'chat' ? '' : context.beforeCursor, newText }
    }
    const missing = NEEDS[type]
    if (!missing) throw new Error(`不支持的AI命令类型: ${type as string}`)
    const passage = editorService.rememberSelection()
    if (!passage) throw new Error(missing)
    const newText = await this.write(passage, (onProgress) => this.rewrite(command, passage.text, onProgress))
    return { originalText: passage.text, newText }
  }

  /** Puts an answer in place of a passage. One that breaks off or is empty leaves the passage as it was. */
  private async write(passage: Passage, ask: (onProgress?: Progress) => Promise<string>): Promise<string> {
    const put = (text: string): boolean => !text.trim() || passage.grow(text)
    try {
      const text = await ask(this.options.enableStreamingInsert ? put : undefined)
      if (!put(text)) throw new Error(passage.isGone ? PASSAGE_GONE : '文档现在不能编辑')
      return text
    } catch (error) {
      passage.restore()
      throw error
    } finally {
      passage.forget()
    }
  }

  private rewrite(
    { type, instruction, targetLength, targetLanguage = '英文' }: AICommand,
    text: string,
    onProgress?: Progress,
  ): Promise<string> {
    const { rewriteService } = this.services
    const { chatId } = this.options
    if (type === 'expand') return rewriteService.expandText(text, chatId, targetLength)
    if (type === 'compress') return rewriteService.compressText(text, chatId, targetLength)
    if (type === 'rewrite') return rewriteService.rewriteText(text, chatId, { instruction, onProgress })
    const instructions: Partial<Record<AICommand['type'], string>> = {
      translate: `请将以下内容翻译为${targetLanguage}`,
      summarize: '请总结以下内容的核心要点',
    }
    return rewriteService.rewriteText(text, chatId, { instruction: instructions[type] })
  }

  /** Once the user pauses, the next completion is fetched beforehand. */
  private waitForPause(): void {
    const { enableRealTimeCompletion, completionDelay = 1_000, chatId } = this.options
    clearTimeout(this.timer)
    if (!enableRealTimeCompletion || this.isProcessing) return
    this.timer = setTimeout(() => {
      const { editorService, completionService } = this.services
      const context = editorService.getContext()
      if (context.beforeCursor.length < LEAST_CONTEXT || context.beforeCursor.endsWith(' ')) return
      // it is asked for again when it is wanted
      completionService.completeText(context, chatId).catch((error: unknown) => console.warn(error))
    }, completionDelay)
  }
}
