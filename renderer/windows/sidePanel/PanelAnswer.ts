/*
 * Carries one answer from the service to its owner as partial changes of a turn. A chat answer
 * comes through follow(), where ResumableAnswerStream reports either states of its own or frames
 * of the older protocol; a mind map comes through read(), which has only such frames. They are
 * folded one by one into `legacy`, whose `end` closes the answer, while partOf and responseOf turn
 * both kinds of state into what the owner gets. Both ways share the abort signal of `reader`: once
 * it is aborted, later frames and endings of the older protocol are dropped.
 */
import { answerStreams } from '../../../shared/service/answerStreams'
import {
  appendTraceSourceFrame,
  createLegacyAnswer,
  getTraceSourceType,
  type LegacyAnswer,
  readLegacyFrame,
} from '../../conversation'
import type { ChatAnswerRecord, NewLineTurn } from '../../conversation'
import {
  cancelNewLineStream,
  type NewLineStreamState,
  readEventStream,
  ResumableAnswerStream,
  StreamHttpError,
} from '../../conversation'
import { firstText } from '../../conversation'
import { stopChat } from '../../conversationList'
import { configuration } from '../../shell/configuration'
import { popups } from '../../shell/popups'
import { tellFailure } from '../../shell/tellFailure'
import { localeConfig } from '../../shell/texts'
import { persistedLocale } from '../../shell/texts/locale'

interface AnswerOwner {
  /** The service has taken the question. */
  onOpen: () => void
  /** What is new about the answer; `streaming` false ends it. */
  onChange: (change: Partial<NewLineTurn>) => void
  /** The service takes no more questions. */
  onForbidden: () => void
}

const FORBIDDEN = 20002

/** One answer on its way, in whichever protocol the service gives it. */
export class PanelAnswer {
  /**
   * Replaced as a whole by each frame. Once its `end` is set, neither further frames nor the end
   * of the connection change the turn.
   */
  private legacy = createLegacyAnswer()
  private readonly reader = new AbortController()
  private stream: ResumableAnswerStream | undefined
  private isOpen = false
  /**
   * Decides whether an ending counts as cancelled or as a failure, so it has to be set before that
   * ending is handled.
   */
  private isStopped = false

  constructor(
    private readonly form: FormData,
    private readonly headers: Record<string, string>,
    private readonly owner: AnswerOwner,
  ) {}

  private get chatId(): string {
    return firstText(this.form.get('chatId'))
  }

  /** For chat questions: the answer survives lost connections. */
  follow(endpoint: string): void {
    this.stream = new ResumableAnswerStream({
      chatId: this.chatId,
      baseUrl: configuration.serviceOrigin,
      current: () => !this.reader.signal.aborted,
      headers: this.headers,
      onOpen: this.owner.onOpen,
      onLegacyFrame: ({ data }) => this.handlePanelLegacyFrame(data),
      // An error after the last frame does no harm, since finishUnended returns early when `end`
      // is set.
      onLegacyError: () => this.finishUnended(),
      onLegacyStop: () => void this.stopLegacy(),
      onCancelError: () => void popups.message.error('停止失败，请重试'),
      onPhase: () => {},
      onState: (state) => this.owner.onChange(partOf(state)),
      onTerminal: () => {},
    })
    this.stream.start(endpoint, this.form)
  }

  /** For mind maps, which always come in the older protocol. */
  async read(): Promise<void> {
    const { signal } = this.reader
    try {
      await readEventStream({
        address: `${configuration.serviceOrigin}/${answerStreams.mindMap.path}`,
        fetch,
        method: 'POST',
        headers: this.headers,
        body: this.form,
        signal,
        onOpen: (response) => {
          const isStream = response.headers.get('content-type')?.startsWith('text/event-stream')
          // A reply with a good status but another content type, such as JSON, holds no frames.
          // Throwing here keeps the owner from hearing that the question was taken.
          if (!response.ok || !isStream) throw new StreamHttpError(response.status)
          this.isOpen = true
          this.owner.onOpen()
        },
        onFrame: ({ data }) => this.handlePanelLegacyFrame(data),
      })
    } catch (error) {
      // The signal is aborted only by dispose(), so the break was wanted and gets no message about
      // the network.
      if (signal.aborted) return
      console.warn('The mind map broke off', error)
      void popups.message.error('网络连接异常，请重试')
    }
    // Reached after an orderly end as well as after an error. If no frame brought an `end`, this
    // closes the turn, which would otherwise go on streaming.
    this.finishUnended()
  }

  /**
   * Three cases: a stream in the newer protocol stops itself; an answer in the older one, with a
   * stream or an open connection, is stopped by a call to the service; a mind map whose connection
   * hasn't opened yet is just given up here.
   */
  async stop(): Promise<void> {
    if (this.stream && this.stream.snapshot.mode !== 'legacy') {
      await this.stream.stop().catch(() => void popups.message.error('停止失败，请重试'))
    } else if (this.stream || this.isOpen) await this.stopLegacy()
    else this.giveUp()
  }

  /** Ends the answer here, with what has come of it. */
  giveUp(): void {
    // The order matters: without this mark finishUnended would report a failure, and if dispose()
    // came first, its aborted signal would keep finishUnended from telling the owner anything.
    this.isStopped = true
    if (this.stream && this.stream.snapshot.mode !== 'legacy') {
      this.owner.onChange(partOf(cancelNewLineStream(this.stream.snapshot)))
    } else this.finishUnended()
    this.dispose()
  }

  /** Nothing reaches the owner afterwards. */
  dispose(): void {
    this.reader.abort()
    this.stream?.dispose()
  }

  private handlePanelLegacyFrame(data: string): void {
    if (this.legacy.end || this.reader.signal.aborted) return
    const answer = (this.legacy = readLegacyFrame(this.legacy, data))
    const { end, text } = answer
    if (answer.isForeign) return location.reload()
    // This doesn't close the turn by itself. A refusal with the key 20002 tells the owner here and
    // then still ends in fail() with its own message.
    if (answer.isForbidden || (end?.kind === 'refused' && end.key === FORBIDDEN)) this.owner.onForbidden()
    if (!end) return this.owner.onChange({ answer: text, streaming: true })
    if (end.kind === 'refused') return this.fail(end.message)
    this.owner.onChange({
      answer: text,
      streaming: false,
      cancelled: this.isStopped,
      response: responseOf(answer, end.sid, this.isStopped),
    })
  }

  /** The connection has ended. That is a failure unless the answer had. */
  private finishUnended(): void {
    if (this.legacy.end || this.reader.signal.aborted) return
    if (!this.isStopped) return this.fail()
    this.owner.onChange({ streaming: false, cancelled: true, response: responseOf(this.legacy, '', true) })
  }

  private fail(message = ''): void {
    // An empty message counts as none, hence `||`: the text for network errors in the current
    // language takes its place.
    const shown = message || localeConfig[persistedLocale].networkError
    this.owner.onChange({
      streaming: false,
      error: { reason: 'legacy_error', message: shown, payload: {} },
      response: { origin: 'resp', sid: '', message: '' },
    })
  }

  /** The service then ends the answer's stream, which is read until there. */
  private async stopLegacy(): Promise<void> {
    // Returns before `isStopped` is set, so the answer simply runs on and may be stopped later.
    if (this.legacy.audio !== null) {
      void popups.message.warning('音频正在生成，请稍后尝试')
      return
    }
    try {
      // Set before the call, because the last frame may arrive while the call is still waiting and
      // must already count as cancelled. If the call fails, the mark is taken back and the answer
      // goes on as before.
      this.isStopped = true
      await stopChat({ fd: firstText(this.form.get('fd')), chatId: this.chatId })
    } catch (error) {
      this.isStopped = false
      tellFailure(error, '停止失败！')
    }
  }
}

function partOf(state: NewLineStreamState): Partial<NewLineTurn> {
  const { processItems, tools, reasoning, answer, donePayload, error, cancelled, done, session } = state
  // An empty `sid` is passed over as well: with sid '' and requestId 'r1' the answer gets 'r1'.
  const sid = session?.sid || session?.requestId || ''
  const response: ChatAnswerRecord | null = done ? { origin: 'resp', sid, message: answer } : null
  return { processItems, tools, reasoning, answer, donePayload, error, cancelled, streaming: !done, response }
}

/**
 * Fields without a value are left out altogether, as spreading false or null adds nothing. Later
 * spreads win over earlier ones, so their order counts. Of the traces only the last one is kept.
 */
function responseOf(answer: LegacyAnswer, sid: string, isStopped: boolean): ChatAnswerRecord {
  const { text, tools, traces, temporaryJump, media, audio, logId } = answer
  const lastTrace = traces.at(-1)
  const isVideo = media?.type === 'multi_video'
  return {
    origin: 'resp',
    sid,
    message: isVideo ? `\`\`\`multi_video\n${JSON.stringify(media.data)}\n\`\`\`` : text,
    ...(isVideo && { type: 'multi_video' }),
    ...(audio !== null && { type: 'multi_audio', rawData: audio, url: '' }),
    ...(lastTrace && {
      traceSource: JSON.stringify(appendTraceSourceFrame([], lastTrace) ?? []),
      sourceType: getTraceSourceType(lastTrace),
    }),
    ...(tools.length > 0 && { allTools: JSON.stringify(tools) }),
    ...(temporaryJump && { temporaryJump }),
    ...(isStopped && { answerType: 3 }),
    logId,
  }
}
