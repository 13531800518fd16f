import { createStore } from 'zustand/vanilla'
import { turnElapsedMs } from '../../answers'
import {
  asFields,
  getRecordArtifacts,
  isBlank,
  pickDonePayload,
  type SkillSelection,
  type TaskAttachment,
  type TaskHelperMessage,
  useTaskHelperStore,
} from '../../conversation'
import type { Id } from '../../../shared/service/endpoint'
import type { TaskHistorySnapshot } from '../../../shared/service/taskAssistant'
import {
  cancelTaskAssistantConversation,
  getTaskAssistantConversationMessages,
  reportAnswer,
} from '../../conversationList'
import { CLIENT_ERROR, ClientError, isCancelled, openEnvelope } from '../../shell/api'
import { popups } from '../../shell/popups'
import { getDesktopBusinessClientType, trackDesktopEvent } from '../../shell/statistics'
import type { TaskStreamHandle, TaskStreamHandlers } from '../stream/openTaskHelperStream'
import type { TaskHelperEvent } from '../stream/taskEvents'
import { eventFailureText, failureTextOf, HISTORY_TEXT, isConnectionLost, isRefusal, NETWORK_TEXT } from './failures'
import { isHistory, isTaskRunning, messagesOf, resumeLastTurn, mergeHistoryCatchUp } from './loadedTurns'
import { localId } from './localId'
import { SeenEvents } from './SeenEvents'
import { TurnWriter, withFiles } from './TurnWriter'

export interface TaskQuestion {
  text: string
  skills: SkillSelection[]
  attachments: TaskAttachment[]
}

interface RuntimeState {
  /** Another number: another conversation. A new one keeps its number when the service gets to know it. */
  conversation: number
  history: 'ready' | 'loading' | 'failed'
  /** The newest question never arrived, and is in the composer again. */
  isReturned: boolean
}

/** Not needed before the first task. */
export const loadStream = () => import('../stream/openTaskHelperStream')

const FRAME_MS = 16
const POLL_MS = 5000
/** Attempts without any word of the task before it counts as never begun, or as lost. */
const PATIENCE = 3

const store = useTaskHelperStore

/**
 * Runs the task of the open work-mode conversation: hands it over, follows it, takes it up again. Its messages are in
 * `useTaskHelperStore`, under an empty id until the service knows the conversation.
 */
export class TaskRuntime {
  readonly state = createStore<RuntimeState>()(() => ({ conversation: 0, history: 'ready', isReturned: false }))

  private readonly seen = new SeenEvents()
  private stream: TaskStreamHandle | undefined
  private giveUp = new AbortController()
  private writer = new TurnWriter()
  private waiting: TaskHelperEvent[] = []
  private askedAt = 0
  private giveBack = (): void => {}
  /** What stood there before the question that is being handed over. */
  private before: TaskHelperMessage[] | undefined
  /** By the signals of their runs: stopped before the service had said anything. */
  private readonly stopped = new WeakMap<AbortSignal, { stream: TaskStreamHandle; chatId: string }>()

  constructor() {
    store.subscribe(() => this.report())
  }

  /**
   * Shows the question at once and hands it over; whatever goes wrong is told below it.
   * @param giveBack called when the question hasn't arrived: nobody else knows it then
   */
  async sendTaskAssistantMessage(
    question: TaskQuestion,
    findConversation: () => Promise<Id>,
    giveBack: () => void,
  ): Promise<void> {
    const isCurrent = this.supersede()
    this.giveBack = giveBack
    this.showQuestion(question)
    this.askedAt = performance.now()
    try {
      const id = await findConversation()
      if (!isCurrent()) return
      const [clientType, { startTaskHelperChat }] = await Promise.all([getDesktopBusinessClientType(), loadStream()])
      if (!isCurrent()) return
      const { text, attachments, skills } = question
      const request = {
        chatId: /^\d+$/.test(String(id)) ? Number(id) : id,
        text: text.trim(),
        attachments,
        ...(skills.length > 0 && {
          skillSelections: skills.map((skill) => ({ ...skill, ...(skill.type && { type: skill.type.trim() }) })),
        }),
        clientType,
      }
      void trackDesktopEvent('work_chat_send')
      const handlers = this.handlersFor(isCurrent, () => void this.reconnectTaskAssistant(isCurrent))
      this.before = undefined
      this.stream = startTaskHelperChat(request, handlers)
    } catch (error) {
      if (isCurrent()) this.fail(failureTextOf(error))
    }
  }

  /** Shows a stored conversation, and goes on with its task if that still runs. */
  async open(chatId: string): Promise<void> {
    this.enter(chatId)
    if (!chatId) return
    const isCurrent = this.supersede()
    this.state.setState({ history: 'loading' })
    const snapshot = await this.load().catch(() => undefined)
    if (!isCurrent()) return
    if (!isHistory(snapshot)) {
      this.state.setState({ history: 'failed' })
      return
    }
    const isRunning = isTaskRunning(snapshot)
    const messages = messagesOf(chatId, snapshot)
    store.getState().setMessages(chatId, isRunning ? resumeLastTurn(messages) : messages, { isAnswering: isRunning })
    store.getState().setArtifacts(chatId, getRecordArtifacts(snapshot))
    this.state.setState({ history: 'ready' })
    if (!isRunning) return
    this.seen.forget(chatId)
    await this.reconnectTaskAssistant(isCurrent, () => void this.catchUp(isCurrent))
  }

  /** Settled once what was said before is there, or didn't come: a question waits for it. */
  whenLoaded(): Promise<void> {
    return new Promise((resolve) => {
      const judge = (): void => {
        if (this.state.getState().history === 'loading') return
        end()
        resolve()
      }
      const end = this.state.subscribe(judge)
      judge()
    })
  }

  /** The new conversation on the screen exists now: what stands there is its beginning. */
  adopt(chatId: Id): void {
    const { getMessages, setMessages } = store.getState()
    const messages = getMessages()
    setMessages('', [], { keepAnswering: true })
    setMessages(String(chatId), messages, { keepAnswering: true })
  }

  /** Ends the task here and at the service. One that hasn't gone belongs to the composer again. */
  stop(): void {
    if (!store.getState().isAnswering) return
    void trackDesktopEvent('stop_answer_button_click')
    if (this.withdraw()) return
    const { chatId, stream } = this
    this.draw()
    if (stream && !this.isHeard) {
      // the service may not have the task yet: then it is told again as soon as it says something
      this.stopped.set(this.giveUp.signal, { stream, chatId })
      this.stream = undefined
    }
    this.supersede()
    this.finish('aborted')
    if (chatId) this.cancel(chatId)
  }

  /** Takes a question back into the composer as long as it hasn't gone. False: there is none. */
  withdraw(): boolean {
    const { chatId, before, giveBack } = this
    if (!before || !store.getState().isAnswering) return false
    this.supersede()
    store.getState().setMessages(chatId, before)
    giveBack()
    return true
  }

  private cancel(chatId: string): void {
    cancelTaskAssistantConversation(chatId).catch((error: unknown) => {
      if (isCancelled(error)) return
      console.warn('A stopped task may go on at the service', error)
      void popups.message.warning('没能通知服务停止，任务可能仍在执行')
    })
  }

  /** A task that was stopped before the service had said anything has begun nevertheless. */
  private endStopped(run: AbortSignal): void {
    const stopped = this.stopped.get(run)
    if (!stopped) return
    const { stream, chatId } = stopped
    this.stopped.delete(run)
    stream.abort()
    // a newer question has ended it
    if (chatId !== this.chatId || !store.getState().isAnswering) this.cancel(chatId)
  }

  /** Lets go of everything; a running task goes on at the service. */
  reset(): void {
    this.supersede()
    store.getState().setIsAnswering(false)
  }

  /** Forgets all conversations as well. */
  clear(): void {
    this.enter('')
    this.seen.forget()
    store.getState().clearAll()
  }

  private get chatId(): string {
    return store.getState().currentChatId ?? ''
  }

  private enter(chatId: string): void {
    this.withdraw() // whoever leaves so soon would lose it
    this.reset()
    if (!chatId) store.getState().setMessages('', [])
    store.getState().setChatId(chatId)
    this.state.setState(({ conversation }) => ({
      conversation: conversation + 1,
      history: 'ready',
      isReturned: false,
    }))
  }

  /** Ends whatever runs here. The result tells as long as nothing newer has taken its place. */
  private supersede(): () => boolean {
    this.stream?.abort()
    this.stream = undefined
    this.giveUp.abort()
    this.giveUp = new AbortController()
    this.writer = new TurnWriter()
    this.waiting = []
    this.giveBack = () => {}
    this.before = undefined
    const { signal } = this.giveUp
    return () => !signal.aborted
  }

  private showQuestion({ text, skills, attachments }: TaskQuestion): void {
    const { appendMessageInChat, getMessages, setIsAnswering } = store.getState()
    this.state.setState({ isReturned: false })
    this.before = getMessages()
    const question: TaskHelperMessage = { id: localId('th'), role: 'user', content: text.trim(), skills, attachments }
    appendMessageInChat(this.chatId, question)
    appendMessageInChat(this.chatId, {
      id: localId('th_status'),
      role: 'status',
      content: '',
      status: 'running',
      metadata: { hasSseFrame: false },
    })
    setIsAnswering(true)
  }

  /** @param lost the stream is gone, the task may not be */
  private handlersFor(isCurrent: () => boolean, lost: () => void, finished = () => {}): TaskStreamHandlers {
    const whileCurrent = (act: () => void) => () => isCurrent() && act()
    const run = this.giveUp.signal
    return {
      onEvent: (event) => {
        if (!isCurrent()) this.endStopped(run)
        else if (!this.seen.isRepeated(this.chatId, event)) this.take(event)
      },
      onDone: whileCurrent(() => {
        this.draw()
        this.finish('done')
        finished()
      }),
      onUnexpectedClose: whileCurrent(lost),
      onError: (error) => {
        if (!isCurrent()) return
        if (isConnectionLost(error)) return lost()
        // some refusals concern the whole application
        if (isRefusal(error)) openEnvelope(error.envelope).catch(() => {})
        this.fail(failureTextOf(error))
      },
    }
  }

  private async reconnectTaskAssistant(isCurrent: () => boolean, finished?: () => void): Promise<void> {
    this.draw()
    const { reconnectTaskHelperChat } = await loadStream()
    if (!isCurrent()) return
    this.seen.startRepetition(this.chatId)
    const handlers = this.handlersFor(isCurrent, () => void this.pollTaskAssistantHistory(isCurrent), finished)
    this.stream = reconnectTaskHelperChat(this.chatId, handlers)
  }

  private take(event: TaskHelperEvent): void {
    if (event.type === 'error') {
      this.draw()
      const { giveBack } = this
      this.supersede()
      this.giveBack = giveBack // the service may have refused the question itself
      this.fail(eventFailureText(event))
      return
    }
    // pieces come faster than the screen draws; a hidden page gets no animation frames
    if (this.waiting.length === 0) setTimeout(() => this.draw(), FRAME_MS)
    this.waiting.push(event)
  }

  private draw(): void {
    const events = this.waiting
    if (events.length === 0) return
    this.waiting = []
    const { getMessages, setMessages } = store.getState()
    setMessages(this.chatId, this.writer.write(getMessages(), events, Date.now()), { keepAnswering: true })
    const done = events.find(({ type }) => type === 'done')
    if (done) this.takeFiles(done)
  }

  private takeFiles(event: TaskHelperEvent): void {
    const payload = pickDonePayload(event)
    const files = getRecordArtifacts(payload)
    if (files.length === 0) return
    const { getMessages, setMessages, getArtifacts, setArtifacts } = store.getState()
    setArtifacts(this.chatId, [...getArtifacts(), ...files])
    setMessages(this.chatId, withFiles(getMessages(), payload), { keepAnswering: true })
  }

  private change(change: (message: TaskHelperMessage) => TaskHelperMessage): void {
    const { getMessages, setMessages } = store.getState()
    setMessages(this.chatId, getMessages().map(change), { keepAnswering: true })
  }

  private finish(status: 'done' | 'aborted'): void {
    const floor = status === 'aborted' ? 1000 : 0
    this.change((message) => {
      if (message.role !== 'status') return message.streaming ? { ...message, streaming: false } : message
      if (message.status !== 'running') return message
      const elapsedMs = turnElapsedMs(message.metadata, Date.now(), floor)
      return { ...message, status, metadata: { ...message.metadata, elapsedMs } }
    })
    store.getState().setIsAnswering(false)
    if (status === 'done' && this.askedAt > 0) {
      void trackDesktopEvent('work_chat_response_complete', { response_time_ms: performance.now() - this.askedAt })
    }
    this.askedAt = 0
  }

  /** The turn ends with a text that says why. */
  private fail(text: string): void {
    if (!this.isHeard) {
      this.giveBack()
      this.state.setState({ isReturned: true })
    }
    const last = store.getState().getMessages().at(-1)
    const isEmpty = last?.role === 'assistant' && isBlank(last.content)
    if (isEmpty) this.change((message) => (message === last ? { ...message, content: text, error: true } : message))
    else {
      const message: TaskHelperMessage = { id: localId('th'), role: 'assistant', content: text, error: true }
      store.getState().appendMessageInChat(this.chatId, message)
    }
    this.finish('aborted')
  }

  private load(): Promise<TaskHistorySnapshot | undefined> {
    return getTaskAssistantConversationMessages(this.chatId, this.giveUp.signal)
  }

  /** Without a stream the history tells how the task gets on. */
  private async pollTaskAssistantHistory(isCurrent: () => boolean): Promise<void> {
    let before = ''
    for (let silent = 0; silent < PATIENCE;) {
      try {
        const snapshot = await this.load()
        if (!isCurrent()) return
        if (isHistory(snapshot)) {
          silent = 0
          const now = JSON.stringify(snapshot.messages)
          const isKnown = now === before || this.takeSnapshot(snapshot)
          before = isKnown ? now : ''
          if (!isTaskRunning(snapshot)) return isKnown ? this.finish('done') : this.fail(NETWORK_TEXT)
        } else silent++
      } catch (error) {
        if (!isCurrent()) return
        const isOffline = error instanceof ClientError && error.code === CLIENT_ERROR.transport
        if (!isOffline) return this.fail(failureTextOf(error))
        // a task that was heard of goes on without us
        if (!this.isHeard) silent++
      }
      await new Promise((resolve) => setTimeout(resolve, POLL_MS))
      if (!isCurrent()) return
    }
    this.fail(this.isHeard ? HISTORY_TEXT : NETWORK_TEXT)
  }

  /** The stream of a task that was found running may have begun late; the history has all of it. */
  private async catchUp(isCurrent: () => boolean): Promise<void> {
    const snapshot = await this.load().catch(() => undefined)
    if (isCurrent() && isHistory(snapshot)) this.takeSnapshot(snapshot)
  }

  /** False: the history doesn't know the newest question. */
  private takeSnapshot(snapshot: TaskHistorySnapshot): boolean {
    const { getMessages, setMessages, setArtifacts } = store.getState()
    const messages = mergeHistoryCatchUp(getMessages(), messagesOf(this.chatId, snapshot))
    if (!messages) return false
    setMessages(this.chatId, messages, { keepAnswering: true })
    setArtifacts(this.chatId, getRecordArtifacts(snapshot))
    return true
  }

  /** Something of the running task has arrived. */
  private get isHeard(): boolean {
    const status = store
      .getState()
      .getMessages()
      .findLast(({ role }) => role === 'status')
    return asFields(status?.metadata)?.hasSseFrame === true
  }

  /** The rest of the application may have to wait for the task. */
  private report(): void {
    const { isAnswering } = store.getState()
    // what the service has begun goes on there, and is taken up again
    const { isHeard } = this
    reportAnswer('task', {
      loading: isAnswering && !isHeard,
      complete: !isAnswering,
      canBeLeft: isHeard || 'soon',
    })
  }
}
