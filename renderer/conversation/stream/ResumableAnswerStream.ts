import { answerStreams } from '../../../shared/service/answerStreams'
import { type ApiEnvelope, BUSINESS_CODE } from '../../../shared/service/envelope'
import type { ChatRecord } from '../records'
import { firstText } from '../values'
import { applyReconnectFrame } from './applyReconnectFrame'
import { dispatchNewLineFrame } from './dispatchNewLineFrame'
import { readEventStream } from './readEventStream'
import { StreamRefusal } from './StreamRefusal'
import { createReconnectScheduler } from './reconnectScheduler'
import { createReconnectState, StreamHttpError, type StreamReconnectState } from './reconnectState'
import { isOtherAnswer, keepShown, progressOf } from './replay'
import { requestCancel } from './requestCancel'
import { cancelNewLineStream, createNewLineStreamState, failNewLineTransport } from './state'
import type { NewLineFrame, NewLineStreamState, StreamPhase } from './types'

export interface AnswerStreamOptions {
  /** The conversation; a lost connection asks for its running answer. */
  chatId: string
  baseUrl: string
  /** Whether the owner still wants this answer. */
  current: () => boolean
  headers?: Record<string, string>
  /** The conversation's earlier questions and answers: `flattenNewLineTurns`. */
  history?: ChatRecord[]
  fetch?: typeof fetch
  onOpen?: () => void
  /** The service refused the question; the whole application may have to respond. */
  onRefusal?: (envelope: ApiEnvelope) => void
  /** A reconnect found the running answer, which is told again from its start. */
  onRecover?: (recovered: StreamReconnectState) => void
  onLegacyFrame: (frame: NewLineFrame) => void
  /** Its connection has ended, without an error when the service closed it. Only the owner knows whether too early. */
  onLegacyError?: (error: unknown) => void
  /** The answer that should stop turned out to be one of the older protocol. */
  onLegacyStop?: () => void
  onPhase: (phase: StreamPhase) => void
  onState: (state: NewLineStreamState) => void
  onTerminal: (state: NewLineStreamState) => void
}

/** Milliseconds without any event after which a connection counts as lost. */
const SILENCE_MS = 20_000
/** Milliseconds that a user who stops an answer waits for the service. */
const STOP_PATIENCE_MS = 1_000
/** Milliseconds for which a stopped answer is still expected to tell its name. */
const NAME_PATIENCE_MS = 300_000

const UNAUTHORISED = 401

/** The service refuses; asking again would change nothing. */
const isFinal = (status: number): boolean => status >= 400 && status < 500 && status !== 429

/** One answer: asked for, read, returned to after a lost connection, and stopped. */
export class ResumableAnswerStream {
  private state = createNewLineStreamState()
  private controller = new AbortController()
  private connection = 0
  private disposed = false
  private terminal = false
  /** The question's text; none for an answer that is only returned to. */
  private asked: string | undefined
  private cancelRequested = false
  private cancelling: Promise<void> | undefined
  /** The user stopped the answer before it had a name, and went on. Only the service has still to be told. */
  private isLeft = false
  private silence: ReturnType<typeof setTimeout> | undefined
  private readonly retry = createReconnectScheduler()

  constructor(private options: AnswerStreamOptions) {}

  get snapshot(): Readonly<NewLineStreamState> {
    return this.state
  }

  get current(): boolean {
    return !this.disposed && this.options.current()
  }

  private get running(): boolean {
    return this.current && !this.terminal
  }

  /** Asks the question. `endpoint` is a path of the service or a whole address. */
  start(endpoint: string, form: FormData): void {
    this.asked = firstText(form.get('text'))
    this.options.onPhase('connecting')
    void this.open(endpoint, form, (frame) => this.take(frame))
  }

  /** Returns to an answer that is already being given. */
  reconnect(): void {
    if (!this.running) return
    const form = new FormData()
    form.append('chatId', this.options.chatId)
    this.options.onPhase('reconnecting')
    void this.open(answerStreams.reconnect.path, form, this.replayReader())
  }

  /** Ends the answer for the user soon, whatever the service does. Rejects when it refuses: the answer goes on. */
  async stop(): Promise<void> {
    if (!this.running || this.isLeft) return
    this.cancelRequested = true
    this.options.onPhase('cancelling')
    if (!this.state.session?.requestId) return this.leave()
    const ending = setTimeout(() => this.publish(cancelNewLineStream(this.state)), STOP_PATIENCE_MS)
    try {
      await this.cancel()
    } catch (error) {
      if (this.running) throw error
      console.warn('An answer was not stopped', error)
    } finally {
      clearTimeout(ending)
    }
  }

  /** The user goes on at once; the service is told as soon as the answer has a name. */
  private leave(): void {
    const owner = this.options
    const { chatId, baseUrl, headers = {}, fetch = globalThis.fetch, history, onLegacyStop } = owner
    const nothing = (): void => {}
    this.isLeft = true
    this.options = {
      chatId,
      baseUrl,
      headers,
      fetch,
      history,
      onLegacyStop,
      current: () => true,
      onPhase: nothing,
      onTerminal: nothing,
      onLegacyFrame: nothing,
      onState: ({ session, done }) => {
        if (!session?.requestId && !done) return
        this.close()
        if (!session?.requestId || done) return
        requestCancel({ baseUrl, headers, requestId: session.requestId, fetch }).catch((error: unknown) =>
          console.warn('A stopped answer goes on at the service', error),
        )
      },
    }
    setTimeout(() => this.close(), NAME_PATIENCE_MS)

    const state = cancelNewLineStream({ ...this.state, mode: 'new_line' })
    owner.onState(state)
    owner.onPhase('terminal')
    owner.onTerminal(state)
  }

  cancel(): Promise<void> {
    if (this.cancelling) return this.cancelling
    const requestId = this.state.session?.requestId
    if (!requestId || !this.running) return Promise.resolve()
    this.cancelling = this.cancelOnService(requestId).finally(() => (this.cancelling = undefined))
    return this.cancelling
  }

  /** Nothing reaches the owner afterwards. */
  dispose(): void {
    if (!this.isLeft) this.close()
  }

  private close(): void {
    this.disposed = true
    clearTimeout(this.silence)
    this.connection += 1
    this.retry.reset()
    this.controller.abort('owner_disposed')
  }

  private async open(endpoint: string, body: FormData, onFrame: (frame: NewLineFrame) => void): Promise<void> {
    const { baseUrl, headers, fetch = globalThis.fetch, onOpen, onPhase } = this.options
    this.controller.abort('superseded')
    const { signal } = (this.controller = new AbortController())
    const connection = ++this.connection
    const mayAct = () => this.running && connection === this.connection && !signal.aborted

    const failure = await readEventStream({
      address: new URL(endpoint, `${baseUrl}/`).href,
      fetch,
      method: 'POST',
      headers,
      body,
      signal,
      onOpen: (response) => {
        if (!mayAct()) return
        if (!response.ok) throw new StreamHttpError(response.status)
        onPhase(this.cancelRequested ? 'cancelling' : 'streaming')
        onOpen?.()
      },
      onFrame: (frame) => {
        if (!mayAct()) return
        this.watchSilence()
        try {
          onFrame(frame)
        } catch (error) {
          // a fault of the page is no lost connection
          reportError(error)
        }
      },
    }).catch((error: unknown) => error)
    if (mayAct()) this.detached(failure)
  }

  /** Once something has come, heartbeats at least follow. */
  private watchSilence(): void {
    clearTimeout(this.silence)
    this.silence = setTimeout(() => {
      if (this.running && this.state.mode === 'new_line') this.reconnect()
    }, SILENCE_MS)
  }

  private take(frame: NewLineFrame): void {
    const { handled, state } = dispatchNewLineFrame(this.state, frame)
    if (handled) return this.publish(state)
    // events of the older protocol have no name of their own; a ping tells nothing
    if (state.mode !== 'legacy' && (frame.event !== 'message' || !frame.data)) return
    this.state = { ...state, mode: 'legacy' }
    this.options.onLegacyFrame(frame)
    if (!this.cancelRequested || !this.current) return
    this.cancelRequested = false
    this.options.onLegacyStop?.()
    if (this.isLeft) this.close()
  }

  private replayReader(): (frame: NewLineFrame) => void {
    const { history = [], onRecover } = this.options
    let reconnect = createReconnectState()
    let replayed = createNewLineStreamState()
    return (frame) => {
      const result = applyReconnectFrame(reconnect, replayed, frame, history)
      if (
        result.rebuild &&
        isOtherAnswer(result.reconnect, this.state, this.asked === undefined ? [] : history, this.asked)
      ) {
        // the question may still be on its way to the service
        this.controller.abort('other_answer')
        return this.detached()
      }
      if (result.gap) {
        this.controller.abort('gap')
        return this.detached()
      }
      reconnect = result.reconnect
      replayed = result.state
      if (result.rebuild) onRecover?.(reconnect)
      if (!result.handled || result.duplicate) return
      if (progressOf(replayed) > progressOf(this.state)) this.retry.reset()
      this.publish(keepShown(this.state, replayed))
    }
  }

  private publish(state: NewLineStreamState): void {
    if (!this.running) return
    this.state = state
    this.options.onState(state)
    if (state.done) {
      this.terminal = true
      this.retry.reset()
      this.options.onPhase('terminal')
      this.options.onTerminal(state)
      this.controller.abort('terminal')
    }
  }

  private detached(error?: unknown): void {
    clearTimeout(this.silence)
    if (this.state.mode === 'legacy') {
      this.terminal = true
      this.options.onLegacyError?.(error)
      return
    }
    if (error instanceof StreamHttpError && error.status === UNAUTHORISED) {
      return this.detached(new StreamRefusal({ code: BUSINESS_CODE.notSignedIn, desc: '尚未登录，请重新登录' }))
    }
    if (error instanceof StreamHttpError && isFinal(error.status)) {
      const { message, status } = error
      return this.publish(failNewLineTransport(this.state, { reason: 'http_error', message, payload: { status } }))
    }
    if (error instanceof StreamRefusal) {
      const { message, envelope } = error
      this.options.onRefusal?.(envelope)
      return this.publish(
        failNewLineTransport(this.state, {
          reason: 'backend_error',
          message: message || '请求失败',
          payload: { ...envelope },
        }),
      )
    }
    this.options.onPhase('detached')
    if (this.retry.hasPending() || this.retry.schedule(this.options.chatId, () => this.reconnect())) return
    this.publish(failNewLineTransport(this.state))
  }

  private async cancelOnService(requestId: string): Promise<void> {
    const { baseUrl, headers = {}, fetch = globalThis.fetch } = this.options
    try {
      await requestCancel({ baseUrl, headers, requestId, fetch })
    } catch (error) {
      if (this.running) {
        this.cancelRequested = false
        this.options.onPhase('streaming')
      }
      throw error
    }
    if (this.running) this.publish(cancelNewLineStream(this.state))
  }
}
