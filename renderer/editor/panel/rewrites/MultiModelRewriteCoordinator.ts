import type { Editor } from '@tiptap/core'
import { createStore } from 'zustand/vanilla'
import { EDITOR_SUCCESS } from '../../../../shared/service/editor'
import { createUserMessage, generateMessageId } from '../../chat/chatMessages'
import type { EditorChatMessage, RewriteGroup, RewriteModelTask } from '../../chat/EditorChatMessage'
import {
  getFullContent,
  getSelectedText,
  type Passage,
  PASSAGE_GONE,
  rememberSelection,
  SEVERAL_CELLS,
} from '../../document/edits'
import { refusalOf } from '../../service/BaseApiService'
import type { EditorServices } from '../../service/createVedrixServices'
import { reasonOf } from '../../service/EditorApiError'
import { BUSY, type EditorChat } from '../EditorChat'
import { beginGroup, beginVersion, endVersion, growVersion, stopVersion } from './rewriteVersions'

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
  /** `isWriting`: there is something to stop. */
  readonly store = createStore(() => ({ isWriting: false }))
  /** Those in the conversation, by the message that shows them. */
  private readonly runs = new Map<string, Run>()
  /** One for each rewrite, or single version, that is being written. */
  private readonly jobs = new Set<AbortController>()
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
    if (!passage) return editor && getSelectedText(editor)?.trim() ? SEVERAL_CELLS : '请先选择要重写的文本'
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
    void this.stoppably((signal) => this.run(run, signal))
    return null
  }

  /** Tries again what has failed or was stopped: one version, or without an id all of them. */
  retry(messageId: string, modelId?: number): string | null {
    const run = this.runs.get(messageId)
    if (!run) return null
    if (modelId !== undefined) void this.stoppably((signal) => this.write(run, modelId, signal))
    else if (this.isRunning) return BUSY
    else void this.stoppably((signal) => this.run(run, signal))
    return null
  }

  /** Puts a version in place of the passage, or of the version before. Answers why it isn't, or null. */
  selectModel(messageId: string, modelId: number): string | null {
    const run = this.runs.get(messageId)
    const task = run && groupOf(run).models.find(({ id }) => id === modelId)
    if (!run || task?.status !== 'completed') return null
    if (run.passage.isGone) return PASSAGE_GONE
    if (!run.passage.replace(task.content)) return '文档现在不能编辑'
    this.editor?.commands.clearTextSelectionHighlight()
    this.change(run, { selectedModelId: modelId })
    this.record(task)
    return null
  }

  /** Ends all that is being written. Versions that are whole stay to be chosen. */
  stop(): void {
    for (const job of this.jobs) job.abort()
  }

  /** The editor goes. */
  dispose(): void {
    this.stop()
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

  private async stoppably(work: (signal: AbortSignal) => Promise<void>): Promise<void> {
    const job = new AbortController()
    this.jobs.add(job)
    this.store.setState({ isWriting: true })
    await work(job.signal)
    this.jobs.delete(job)
    this.store.setState({ isWriting: this.jobs.size > 0 })
  }

  private async run(run: Run, signal: AbortSignal): Promise<void> {
    const { originalText, rewriteType } = groupOf(run)
    this.isRunning = true
    this.change(run, beginGroup(originalText, rewriteType))
    try {
      this.change(run, { phase: 'generating', instruction: await this.introduce(run, signal) })
      await Promise.all(groupOf(run).models.map(({ id }) => this.write(run, id, signal)))
      this.change(run, { phase: 'completed' })
    } catch (error) {
      if (signal.aborted) this.change(run, { phase: 'completed', models: groupOf(run).models.map(stopVersion) })
      else this.change(run, { phase: 'error', error: reasonOf(error) })
    }
    this.isRunning = false
  }

  /** The text that stands above the versions. */
  private async introduce(run: Run, signal: AbortSignal): Promise<string> {
    const { chat, services } = this.surroundings
    const answer = await services.apiFactory
      .getInstructionService()
      .getCopyWritingInstruction(groupOf(run).rewriteType, chat.chatId, { requestId: run.requestId, signal })
    if (answer.code !== EDITOR_SUCCESS) throw new Error(refusalOf(answer))
    if (!answer.data) throw new Error('获取指令介绍失败')
    return answer.data
  }

  private async write(run: Run, modelSequence: number, signal: AbortSignal): Promise<void> {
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
          abortSignal: signal,
          onEvent: (event) => change((task) => growVersion(task, event)),
        },
      )
      change(signal.aborted ? stopVersion : endVersion)
    } catch (error) {
      change((task) => endVersion(task, reasonOf(error, '生成失败')))
    }
  }

  private change(run: Run, changes: Partial<RewriteGroup>): void {
    if (!this.runs.has(run.message.id)) return
    const rewriteGroup = { ...groupOf(run), ...changes }
    const isOver = rewriteGroup.phase === 'completed' || rewriteGroup.phase === 'error'
    run.message = { ...run.message, status: isOver ? 'complete' : 'streaming', content: { rewriteGroup } }
    this.surroundings.chat.put(run.message)
  }
}

const groupOf = ({ message }: Run): RewriteGroup => message.content.rewriteGroup!
