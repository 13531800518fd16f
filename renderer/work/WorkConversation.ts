/*
 * Turns what stands in the composer into a task, and creates the conversation for it only when a
 * question or a file first needs one. Questions go to the task runtime and files to the draft's
 * upload queue; both get find as a callback, so the conversation is looked up when it is needed.
 * The shared creation promise lets a question and a file that overlap end up in the same
 * conversation.
 */
import { getDefaultStore } from 'jotai'
import { createStore } from 'zustand/vanilla'
import { nameConversation, useTaskHelperStore } from '../conversation'
import type { Id } from '../../shared/service/endpoint'
import {
  adoptConversation,
  batchDeleteDialog,
  createConversation,
  currentChatId,
  saveQuickPromptInfo,
  stayHere,
  taskConversations,
} from '../conversationList'
import { RequestCancelled } from '../shell/api'
import { popups } from '../shell/popups'
import { draftOf, holdDraft, moveNewDraft } from './draft/drafts'
import { HISTORY_TEXT } from './runtime/failures'
import { taskRuntime } from './taskRuntime'

const { get } = getDefaultStore()

/** The open conversation of the work-mode page. The first question or file creates it. */
export class WorkConversation {
  /** Counts what changes the list of conversations. */
  readonly changes = createStore(() => 0)
  private creation: Promise<Id> | undefined
  private readonly tellChange = (): void => this.changes.setState((count) => count + 1, true)

  get draft() {
    return draftOf(get(currentChatId))
  }

  /** Sends what stands in the composer, or stood there. False: the user has been told why not. */
  send(text?: string): boolean {
    const { draft } = this
    const { isAnswering, getMessages } = useTaskHelperStore.getState()
    const { history } = taskRuntime.state.getState()
    // what follows a conversation that isn't there would be out of place
    if (history === 'failed') void popups.message.info(HISTORY_TEXT)
    if (isAnswering || history !== 'ready') return false
    const refusal = draft.refusal(text)
    if (refusal) void popups.message.info(refusal)
    if (refusal) return false
    const isFirst = getMessages().length === 0
    // Held until the handover settles. After a takeBack, release runs a second time in finally, so
    // it has to bear being called twice.
    const release = holdDraft(get(currentChatId))
    const { question, giveBack } = draft.take(text)
    const takeBack = (): void => {
      giveBack()
      release()
    }
    const findConversation = async (): Promise<Id> => {
      const chatId = await this.find(question.text)
      // Naming isn't awaited, so the question doesn't wait for it. isFirst was read before
      // sending, while the list held no trace of this question.
      if (isFirst) void nameConversation(String(chatId), question.text).then(this.tellChange)
      return chatId
    }
    void taskRuntime.sendTaskAssistantMessage(question, findConversation, takeBack).finally(release)
    return true
  }

  addFiles(files: readonly File[]): void {
    this.draft.addFiles(files, () => this.find())
  }

  retryFile(id: string): void {
    this.draft.retryFile(id, () => this.find())
  }

  private async find(prompt = ''): Promise<Id> {
    const known = get(currentChatId)
    if (known) return known
    // Cleared on success and failure alike: after a failure the next call starts a new creation
    // instead of getting the old rejection.
    this.creation ??= this.create(prompt).finally(() => (this.creation = undefined))
    return this.creation
  }

  private async create(prompt: string): Promise<Id> {
    const isStillHere = stayHere()
    const { id } = await createConversation({}, isStillHere)
    try {
      // without this record it would open as a chat
      const kind = { buttonsName: 'task_helper', type: 'task_helper', funcType: '任务助理' }
      await saveQuickPromptInfo({ chatId: id, ...kind, prompt })
      taskConversations.mark(id)
      if (!isStillHere()) throw new RequestCancelled('Another conversation was opened')
    } catch (error) {
      // Not awaited, so the caller gets the original error at once.
      batchDeleteDialog([id]).catch((reason: unknown) => console.warn('An unused conversation stays', reason))
      throw error
    }
    // No await from here on: draft, runtime and list move to the new id together.
    moveNewDraft(id)
    taskRuntime.adopt(id)
    adoptConversation(id)
    this.tellChange()
    return id
  }
}
