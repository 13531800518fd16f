import type { Editor } from '@tiptap/core'
import { EDITOR_SUCCESS } from '../../../../shared/service/editor'
import { createUserMessage, generateMessageId } from '../../chat/chatMessages'
import type { EditorChatMessage, RewriteGroup, RewriteModelTask } from '../../chat/EditorChatMessage'
import { getFullContent, type Passage, rememberSelection } from '../../document/edits'
import type { EditorServices } from '../../service/createVedrixServices'
import { reasonOf } from '../../service/EditorApiError'
import { BUSY, type EditorChat } from '../EditorChat'
import { beginGroup, beginVersion, endVersion, growVersion } from './rewriteVersions'

interface Run {
  passage: Passage
  /** The same for all its requests. */
  requestId: string
  fullText: string
  message: EditorChatMessage
}

interface Surroundings {
  chat: Pick<EditorChat, 'chatId' | 'put'>
  services: {
    chatApiService: Pick<EditorServices['chatApiService'], 'sendRewriteRequest'>
    apiFactory: {
      getInstructionService: () => Pick<
        ReturnType<EditorServices['apiFactory']['getInstructionService']>,
        'getCopyWritingInstruction' | 'recordResultSelect'
      >
    }
  }
}

/** Has three models rewrite a passage at once, beside whatever else is being answered. The reader chooses one version. */
export class MultiModelRewriteCoordinator {
  /** Those in the conversation, by the message that shows them. */
  private readonly runs = new Map<string, Run>()
  private readonly ending = new AbortController()
  private isRunning = false
  private editor?: Editor

  constructor(private readonly surroundings: Surroundings) {}

  /** The document is there. */
  setEditor(editor: Editor): void {
    this.editor = editor
  }

  /** Takes what is selected. Answers why nothing was begun, or null. */
  startMultiModelRewrite(rewriteType: string): string | null {
    const { chat } = this.surroundings
    const { editor } = this
    if (!chat.chatId) return '聊天ID不能为空'
    if (this.isRunning) return BUSY
    const passage = editor && rememberSelection(editor)
    if (!passage) return '请先选择要重写的文本'
    // the toolbar over a selection would lie on the versions; the passage stays highlighted
    editor.commands.setTextSelection(editor.state.selection.to)
    const { text } = passage
    const question = createUserMessage(rewriteType, chat.chatId, { quote: text, instruction: rewriteType })
    const runId = question.id
    const message: EditorChatMessage = {
      id: generateMessageId(),
      role: 'assistant',
      type: 'rewrite_group',
      status: 'streaming',
      timestamp: new Date(),
      content: { rewriteGroup: beginGroup(text, rewriteType) },
      metadata: { chatId: chat.chatId, runId },
    }
    const run = { passage, requestId: crypto.randomUUID(), fullText: getFullContent(editor) || text, message }
    this.runs.set(message.id, run)
    chat.put({ ...question, type: 'quote', metadata: { ...question.metadata, runId } })
    chat.put(message)
    void this.run(run)
    return null
  }

  /** Tries again what has failed: one version, or without an id all of them. */
  retry(messageId: string, modelId?: number): string | null {
    const run = this.runs.get(messageId)
    if (!run) return null
    if (modelId !== undefined) void this.write(run, modelId)
    else if (this.isRunning) return BUSY
    else void this.run(run)
    return null
  }

  /** Puts a version in place of the passage, or of the version before. Answers why it isn't, or null. */
  selectModel(messageId: string, modelId: number): string | null {
    const run = this.runs.get(messageId)
    const task = run && groupOf(run).models.find(({ id }) => id === modelId)
    if (!run || task?.status !== 'completed') return null
    if (run.passage.isGone) return '这段文字已经不在文档里'
    if (!run.passage.replace(task.content)) return '文档现在不能编辑'
    this.editor?.commands.clearTextSelectionHighlight()
    this.change(run, { selectedModelId: modelId })
    this.record(task)
    return null
  }

  /** The editor goes. */
  dispose(): void {
    this.ending.abort()
    for (const { passage } of this.runs.values()) passage.forget()
    this.runs.clear()
  }

  /** The service learns from it; the reader needn't wait for that. */
  private record({ messageId }: RewriteModelTask): void {
    const { chat, services } = this.surroundings
    if (!messageId) return
    services.apiFactory
      .getInstructionService()
      .recordResultSelect(messageId, chat.chatId)
      .catch((error: unknown) => console.warn('The chosen version wasn’t recorded:', error))
  }

  private async run(run: Run): Promise<void> {
    const { originalText, rewriteType } = groupOf(run)
    this.isRunning = true
    this.change(run, beginGroup(originalText, rewriteType))
    const instruction = await this.introduce(run)
    if (instruction) {
      this.change(run, { phase: 'generating', instruction })
      await Promise.all(groupOf(run).models.map(({ id }) => this.write(run, id)))
    }
    this.change(run, { phase: instruction ? 'completed' : 'error' })
    this.isRunning = false
  }

  /** Null: it failed. */
  private async introduce(run: Run): Promise<string | null> {
    const { chat, services } = this.surroundings
    const instructions = services.apiFactory.getInstructionService()
    try {
      const { rewriteType } = groupOf(run)
      const answer = await instructions.getCopyWritingInstruction(rewriteType, chat.chatId, run)
      if (answer.code === EDITOR_SUCCESS && answer.data) return answer.data
      console.warn('获取指令介绍失败:', answer.message || '未知错误')
    } catch (error) {
      console.warn('获取指令介绍失败:', error)
    }
    return null
  }

  private async write(run: Run, modelSequence: number): Promise<void> {
    const { chat, services } = this.surroundings
    const { originalText: quote, rewriteType: instruction } = groupOf(run)
    const { requestId, fullText } = run
    const change = (to: (task: RewriteModelTask) => RewriteModelTask): void =>
      this.change(run, { models: groupOf(run).models.map((task) => (task.id === modelSequence ? to(task) : task)) })
    change(() => ({ ...beginVersion(modelSequence), status: 'generating' }))
    try {
      await services.chatApiService.sendRewriteRequest(
        { content: `帮我把这段话${instruction}一下`, instruction, quote, fullText, chatId: chat.chatId },
        {
          requestId,
          modelSequence,
          abortSignal: this.ending.signal,
          onEvent: (event) => change((task) => growVersion(task, event)),
        },
      )
      change((task) => endVersion(task))
    } catch (error) {
      change((task) => endVersion(task, reasonOf(error, '生成失败')))
    }
  }

  private change(run: Run, changes: Partial<RewriteGroup>): void {
    if (this.ending.signal.aborted) return
    const rewriteGroup = { ...groupOf(run), ...changes }
    const isOver = rewriteGroup.phase === 'completed' || rewriteGroup.phase === 'error'
    run.message = { ...run.message, status: isOver ? 'complete' : 'streaming', content: { rewriteGroup } }
    this.surroundings.chat.put(run.message)
  }
}

const groupOf = ({ message }: Run): RewriteGroup => message.content.rewriteGroup!
