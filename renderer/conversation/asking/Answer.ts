import type { ApiEnvelope } from '../../../shared/service/envelope'
import { stopChat } from '../../conversationList'
import { openEnvelope } from '../../shell/api'
import { configuration } from '../../shell/configuration'
import { popups } from '../../shell/popups'
import { tellFailure } from '../../shell/tellFailure'
import { createLegacyAnswer, type LegacyAnswer, type LegacyEnd, readLegacyFrame } from '../legacy'
import type { ChatRecord } from '../records'
import {
  cancelNewLineStream,
  type NewLineStreamState,
  readEventStream,
  ResumableAnswerStream,
  StreamHttpError,
  StreamRefusal,
  type StreamPhase,
  type StreamReconnectState,
} from '../stream'
import { firstText } from '../values'

/** A question on its way to the service. */
export interface AnswerRequest {
  /** A path of the service or a whole address. */
  endpoint: string
  form: FormData
  headers: Record<string, string>
  /** The answer may come in either protocol and outlives a lost connection. Others come in the older one. */
  isResumable: boolean
  /** A deep report, which has frames of its own. */
  isReport?: boolean
}

export interface AnswerOwner {
  /** Whether the owner still wants this answer. */
  isCurrent: () => boolean
  /** The conversation's earlier questions and answers. */
  history: ChatRecord[]
  onOpen?: () => void
  onPhase: (phase: StreamPhase) => void
  onRecover: (recovered: StreamReconnectState) => void
  /** How far an answer of the newer protocol has come; `done` ends it. */
  onState: (state: NewLineStreamState) => void
  /** The same of the older one; it ends with `end`. */
  onLegacy: (answer: LegacyAnswer) => void
}

const FRAME_MS = 16
const STOP_PATIENCE_MS = 3_000

/** One answer on its way, in whichever protocol the service gives it. */
export class Answer {
  private legacy: LegacyAnswer
  private readonly reader = new AbortController()
  private readonly stream: ResumableAnswerStream | undefined
  private isOpen = false
  private readonly show = oncePerFrame((draw) => {
    if (this.isWanted) draw()
  })

  constructor(
    private readonly request: AnswerRequest,
    private readonly owner: AnswerOwner,
  ) {
    this.legacy = createLegacyAnswer({ isReport: request.isReport })
    if (request.isResumable) this.stream = this.createStream()
  }

  /** Asks the question. */
  start(): void {
    if (this.stream) this.stream.start(this.request.endpoint, this.request.form)
    else void this.read()
  }

  /** Returns to the answer that the conversation is getting. */
  reconnect(): void {
    this.stream?.reconnect()
  }

  async stop(): Promise<void> {
    if (this.stream && this.stream.snapshot.mode !== 'legacy') {
      await this.stream.stop().catch(() => void popups.message.error('停止失败，请重试'))
    } else if (this.stream || this.isOpen) await this.stopLegacy()
    else this.giveUp()
  }

  /** Ends the answer here, with what has come of it. */
  giveUp(): void {
    if (this.stream && this.stream.snapshot.mode !== 'legacy') {
      this.owner.onState(cancelNewLineStream(this.stream.snapshot))
    } else {
      this.legacy = { ...this.legacy, isStopped: true }
      this.endLegacy()
    }
    this.dispose()
  }

  /** Nothing reaches the owner afterwards. */
  dispose(): void {
    this.reader.abort()
    this.stream?.dispose()
  }

  private get isWanted(): boolean {
    return !this.reader.signal.aborted && this.owner.isCurrent()
  }

  private get chatId(): string {
    return firstText(this.request.form.get('chatId'))
  }

  private createStream(): ResumableAnswerStream {
    const { history, onOpen, onRecover, onPhase, onState } = this.owner
    return new ResumableAnswerStream({
      chatId: this.chatId,
      baseUrl: configuration.serviceOrigin,
      current: () => this.isWanted,
      headers: this.request.headers,
      history,
      onOpen,
      onRefusal: respond,
      onRecover,
      onPhase,
      onLegacyFrame: ({ data }) => this.takeLegacyFrame(data),
      onLegacyError: () => this.endLegacy(),
      // it has ended for the user already
      onLegacyStop: () => void this.stopAtService().catch(warnOfStopped),
      onState: (state) => this.show(() => onState(state), state.done),
      onTerminal: () => {},
    })
  }

  /** An answer that always comes in the older protocol. */
  private async read(): Promise<void> {
    const { endpoint, headers, form } = this.request
    const { signal } = this.reader
    this.owner.onPhase('connecting')
    try {
      await readEventStream({
        address: new URL(endpoint, `${configuration.serviceOrigin}/`).href,
        fetch,
        method: 'POST',
        headers,
        body: form,
        signal,
        onOpen: (response) => {
          const isStream = response.headers.get('content-type')?.startsWith('text/event-stream')
          if (!response.ok || !isStream) throw new StreamHttpError(response.status)
          this.isOpen = true
          this.owner.onPhase('streaming')
          this.owner.onOpen?.()
        },
        onFrame: ({ data }) => this.takeLegacyFrame(data),
      })
    } catch (error) {
      if (signal.aborted) return
      console.warn('The answer broke off', error)
      if (error instanceof StreamRefusal) {
        respond(error.envelope)
        return this.endLegacy({ kind: 'refused', key: error.envelope.code, message: error.message })
      }
    }
    this.endLegacy()
  }

  private takeLegacyFrame(data: string): void {
    if (this.legacy.end || !this.isWanted) return
    const answer = (this.legacy = readLegacyFrame(this.legacy, data))
    this.show(() => this.owner.onLegacy(answer), answer.end !== null)
  }

  /** The connection has ended. That is a failure unless the answer had, or the user wanted it. */
  private endLegacy(end: LegacyEnd = { kind: 'broken' }): void {
    if (this.legacy.end || !this.isWanted) return
    const { isStopped } = this.legacy
    this.legacy = { ...this.legacy, end: isStopped ? { kind: 'answered', sid: '' } : end }
    this.show(() => this.owner.onLegacy(this.legacy), true)
  }

  /** The service then ends the answer's stream, which is read until there; the user doesn't wait for it long. */
  private async stopLegacy(): Promise<void> {
    if (this.legacy.audio !== null) {
      void popups.message.warning('音频正在生成，请稍后尝试')
      return
    }
    this.legacy = { ...this.legacy, isStopped: true }
    const ending = setTimeout(() => this.giveUp(), STOP_PATIENCE_MS)
    try {
      await this.stopAtService()
    } catch (error) {
      clearTimeout(ending)
      if (!this.isWanted) return warnOfStopped(error)
      this.legacy = { ...this.legacy, isStopped: false }
      tellFailure(error, '停止失败！')
    }
  }

  private stopAtService(): Promise<unknown> {
    return stopChat({ fd: firstText(this.request.form.get('fd')), chatId: this.chatId })
  }
}

const warnOfStopped = (error: unknown): void => console.warn('A stopped answer goes on at the service', error)

/** Some refusals concern the whole application, as the end of the sign-in. The answer itself tells its reason. */
function respond(envelope: ApiEnvelope): void {
  openEnvelope(envelope).catch(() => {})
}

/** Pieces come faster than the screen draws: only the latest of a frame's time is drawn, and the last one at once. */
function oncePerFrame(run: (draw: () => void) => void): (draw: () => void, isLast: boolean) => void {
  let latest: (() => void) | undefined
  const flush = (): void => {
    const draw = latest
    latest = undefined
    if (draw) run(draw)
  }
  return (draw, isLast) => {
    const isPlanned = latest !== undefined
    latest = draw
    if (isLast) flush()
    else if (!isPlanned) setTimeout(flush, FRAME_MS) // a hidden page gets no animation frames
  }
}
