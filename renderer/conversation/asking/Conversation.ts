import { v1 as uuid } from 'uuid'
import { createConversation } from '../../conversationList'
import type { Speaker } from '../../speech'
import { isExpected } from '../../shell/api'
import { tellFailure } from '../../shell/tellFailure'
import { ChatSession, type ChatState, createdChat, emptyChat } from '../ChatSession'
import { flattenNewLineTurns, mergePendingRequest } from '../history'
import { withTemplate } from '../draft/capabilities'
import type { LegacyAnswer } from '../legacy/legacyAnswer'
import type { ChatAnswerRecord, ChatQuestionRecord } from '../records'
import { createNewLineStreamState, type NewLineStreamState, type StreamPhase, useChatStreamPhaseStore } from '../stream'
import type { GeneralChatTelemetry } from '../turns'
import { firstText } from '../values'
import { Answer, type AnswerOwner, type AnswerRequest } from './Answer'
import { buildAnswerRecord } from './answerRecord'
import { nameConversation } from './nameConversation'
import { getDeviceToken } from './deviceGuard'
import { getMultiVideoThumbnail } from './filmCover'
import { answerId, finishTurn } from './finishTurn'
import { buildQuestion, type Question } from './question'
import { withAmendment, withAnswer, withoutQuestion } from './lists'
import { SpokenAnswer } from './SpokenAnswer'
import { keepUnsent } from './unsent'

/** A question that is shown but hasn't gone. */
export interface PendingQuestion {
  question: Question
  /** As the conversation shows it. */
  record: ChatQuestionRecord
  /** The conversation that was created for it. */
  createdChatId?: number
  /** False: stopped, or something newer took its place. */
  isCurrent: () => boolean
  /** What the question took the place of. */
  replaced: Partial<ChatState>
}

export interface PreparedRequest extends AnswerRequest {
  telemetry?: Partial<GeneralChatTelemetry>
}

/** What a page does in its own way. */
export interface AskingPage {
  /** How the question travels. Its conversation exists by now. */
  prepare: (pending: PendingQuestion) => Promise<PreparedRequest>
  /** The question didn't go: its text belongs to the user again. */
  takeBack: (question: Question) => void
  /** Told when a question can't go and the reason isn't meant for users. */
  failure: string
  /** Reads answers aloud as they come. */
  speaker?: Speaker
  /** A conversation was created for a question. */
  onCreate?: (chatId: number) => void
  /** It got the name of its first question. */
  onName?: () => void
  /** The service has taken the question. */
  onOpen?: (isFirst: boolean) => void
  /** An answer has ended, in whatever way. @param sid empty unless it is whole */
  onFinish?: (sid: string) => void
  /** An answer of the older protocol belongs to the conversation now. */
  onLegacyAnswer?: (answer: LegacyAnswer, record: ChatAnswerRecord) => void
}

/** A conversation that can be asked: from a question to its answer, whatever the protocol and the page. */
export class Conversation {
  readonly session = new ChatSession()
  private pending: PendingQuestion | undefined
  private answer: Answer | undefined
  private spoken = new SpokenAnswer(undefined)
  private telemetry: PreparedRequest['telemetry']
  /** The user stopped an answer whose stream wasn't there yet. */
  private isStopWanted = false
  /** Raised by every question, return and leaving: whatever waits for something drops its result then. */
  private turn = 0
  /** For temporary ids. */
  private asked = 0

  constructor(private readonly page: AskingPage) {}

  /** Shows the question at once, and sends it. One that can't go is taken back. */
  async ask(question: Question): Promise<void> {
    const pending = this.showQuestion(question)
    const { isCurrent } = pending
    try {
      const [token, request] = await Promise.all([getDeviceToken(), this.prepare(pending)])
      if (!isCurrent() || !request) return
      request.form.set('GtToken', token)
      this.send(pending, request)
    } catch (error) {
      if (!isCurrent()) return
      this.withdraw()
      tellFailure(error, question.failure ?? this.page.failure)
      if (!isExpected(error)) reportError(error)
    }
  }

  /** Ends the current answer, however far it has come. */
  stop(): void {
    this.spoken.stop()
    if (this.pending) return this.withdraw()
    this.telemetry?.stopRequested?.()
    if (this.answer) void this.answer.stop()
    else this.isStopWanted = true
  }

  /** Ends a running answer here, with what has come of it; a question that hasn't gone is taken back. */
  giveUp(): void {
    if (this.pending) this.withdraw()
    else if (!this.session.state.answerComplete) this.answer?.giveUp()
    this.supersede()
  }

  /**
   * Goes on with the answer that the service is still giving.
   * @param reload shows the conversation as the service has it: an answer that isn't found may have ended meanwhile
   */
  async returnToAnswer(findHeaders: () => Promise<AnswerRequest['headers']>, reload: () => Promise<boolean>) {
    const { chatId, turns } = this.session.state
    const isCurrent = this.supersede()
    const phases = useChatStreamPhaseStore.getState()
    phases.begin(chatId, 'new_line')
    phases.setPhase('reconnecting', chatId)
    const request: ChatQuestionRecord = turns.at(-1)?.request ?? {
      origin: 'req',
      chatId,
      conversationOrder: Date.now(),
      message: '',
    }
    this.session.update({ live: { request, stream: createNewLineStreamState() }, pending: true })
    this.tell({ loading: true, complete: false })
    try {
      const headers = await findHeaders()
      if (!isCurrent()) return
      const form = new FormData()
      form.set('chatId', chatId)
      this.answer = new Answer(
        { endpoint: '', form, headers, isResumable: true },
        this.createOwner(isCurrent, (stream) => void this.finishReturn(stream, isCurrent, reload)),
      )
      if (this.isStopWanted) void this.answer.stop()
      this.answer.reconnect()
    } catch (error) {
      if (!isCurrent()) return
      phases.setPhase('detached', chatId)
      this.rest()
      throw error
    }
  }

  /**
   * Goes on with an answer of the older protocol whose question is `text`.
   * @param reload as in `returnToAnswer`
   */
  resume(text: string, request: AnswerRequest, reload: () => Promise<boolean>): void {
    const isCurrent = this.supersede()
    this.session.update(({ chatId, mergedList }) => {
      const place = mergedList.findIndex(({ origin }) => origin === 'req')
      const stored = mergedList[place]
      const id = `${uuid()}temp${this.asked++}`
      const isStored = stored?.message === text
      const question = isStored ? stored : buildQuestion({ text }, { id, now: Date.now(), chatId })
      // what was stored of the answer comes again from its start
      return { mergedList: [question, ...mergedList.slice(isStored ? place + 1 : 0)] }
    })
    this.tell({ loading: true, complete: false })
    this.answer = new Answer(request, {
      ...this.createOwner(isCurrent, () => {}),
      onLegacy: (answer) => {
        const hasEndedBefore = answer.end?.kind === 'broken' && !answer.text
        if (!hasEndedBefore) return this.showLegacy(answer)
        this.rest()
        reload().catch((error: unknown) => console.warn('The conversation was not loaded', error))
      },
    })
    this.answer.start()
  }

  /** Lets go of the conversation. A running answer goes on at the service, and can be returned to. */
  leave(): void {
    const { chatId } = this.session.state
    const { protocol, phase, setPhase, reset } = useChatStreamPhaseStore.getState()
    if (this.answer && protocol === 'new_line' && phase !== 'terminal') setPhase('detached', chatId)
    else if (chatId) reset(chatId)
    this.supersede()
    this.tell({ loading: false, complete: true })
  }

  /** Nothing was asked yet. */
  clear(chatId: string): void {
    this.supersede()
    this.session.update({ ...emptyChat, chatId })
    this.tell({ loading: false, complete: true })
  }

  /** Adds to an answer of the older protocol, or to its question, what became known later. */
  amend(
    answer: ChatAnswerRecord,
    change: Partial<ChatAnswerRecord>,
    ofQuestion: Partial<ChatQuestionRecord> = {},
  ): void {
    this.session.update((state) => withAmendment(state, answer, change, ofQuestion))
  }

  private async addCover(record: ChatAnswerRecord): Promise<void> {
    const { chatId } = this.session.state
    this.amend(record, { thumbUrl: await getMultiVideoThumbnail(record.message, firstText(record.sid), chatId) })
  }

  /** Gives up whatever runs. The result tells as long as nothing newer took its place. */
  private supersede(): () => boolean {
    const turn = ++this.turn
    this.answer?.dispose()
    this.answer = undefined
    this.spoken.stop()
    this.spoken = new SpokenAnswer(this.page.speaker)
    this.pending = undefined
    this.isStopWanted = false
    this.telemetry = undefined
    return () => turn === this.turn
  }

  private tell({ loading, complete }: { loading?: boolean; complete?: boolean }): void {
    this.session.update(({ answerLoading, answerComplete }) => ({
      answerLoading: loading ?? answerLoading,
      answerComplete: complete ?? answerComplete,
    }))
  }

  /** Nothing is being answered. */
  private rest(): void {
    this.session.update({ live: null, pending: false, legacy: null })
    this.tell({ loading: false, complete: true })
  }

  private showQuestion(question: Question): PendingQuestion {
    const isCurrent = this.supersede()
    useChatStreamPhaseStore.getState().reset() // that of a stopped answer would say that this one can be left
    const { state } = this.session
    const record = buildQuestion(question, {
      id: `${uuid()}temp${this.asked++}`,
      now: Date.now(),
      chatId: state.chatId,
    })
    const { turns, mergedList, trees } = state
    const replaced = question.replaces ? { turns, mergedList, trees } : {}
    const pending = { question, record, isCurrent, replaced }
    this.pending = pending
    this.session.update({
      ...(question.again && question.replaces && withoutQuestion(state, question.again.question)),
      live: { request: record, stream: createNewLineStreamState() },
      pending: true,
      error: '',
    })
    this.tell({ loading: true })
    return pending
  }

  /** A question that hasn't gone leaves the conversation. */
  private withdraw(): void {
    const { pending } = this
    if (!pending) return
    this.supersede()
    this.session.update(pending.replaced)
    this.rest()
    this.page.takeBack(pending.question)
  }

  private async prepare(pending: PendingQuestion): Promise<PreparedRequest | undefined> {
    // the host and the service are asked before the question is drawn, so nothing is awaited in vain
    if (!this.session.state.chatId) await this.findConversation(pending)
    return pending.isCurrent() ? this.page.prepare(pending) : undefined
  }

  private async findConversation(pending: PendingQuestion): Promise<void> {
    const { id } = await createConversation({ botId: pending.question.agent?.id }, pending.isCurrent)
    pending.createdChatId = id
    const chatId = String(id)
    // known here before anybody chooses it: nothing is to be loaded
    this.session.update(({ live }) => ({
      ...createdChat(id),
      live: live && { ...live, request: { ...live.request, chatId } },
    }))
    this.page.onCreate?.(id)
  }

  private send({ question, record, createdChatId, isCurrent }: PendingQuestion, request: PreparedRequest): void {
    const { chatId, mergedList, turns } = this.session.state
    const isFirst = turns.length === 0 && !mergedList.some(({ origin, message }) => origin === 'req' && message)
    this.pending = undefined
    this.telemetry = request.telemetry
    this.tell({ complete: false })
    useChatStreamPhaseStore.getState().begin(chatId)
    const owner = this.createOwner(isCurrent, (stream) => this.finish(stream))
    this.answer = new Answer(request, { ...owner, onOpen: () => this.page.onOpen?.(isFirst) })
    this.telemetry?.accepted?.()
    this.answer.start()
    const name = question.conversationName ?? (isFirst ? nameOf(record) : '')
    if (name) void nameConversation(chatId, name).then(() => this.page.onName?.())
    question.onSent?.(createdChatId)
  }

  private createOwner(isCurrent: () => boolean, onEnd: (stream: NewLineStreamState) => void): AnswerOwner {
    const { session } = this
    return {
      isCurrent,
      history: flattenNewLineTurns(session.state.turns),
      onPhase: (phase) => this.followPhase(phase),
      onRecover: (recovered) => {
        const { requestItem } = mergePendingRequest(flattenNewLineTurns(session.state.turns), recovered)
        session.update(({ live }) => {
          if (!live) return {}
          const { id } = live.request // drawn anew, the question would flicker
          return { live: { ...live, request: { ...live.request, ...requestItem, id } } }
        })
      },
      onState: (stream) => {
        this.showState(stream)
        if (stream.done) onEnd(stream)
      },
      onLegacy: (answer) => this.showLegacy(answer),
    }
  }

  private followPhase(phase: StreamPhase): void {
    useChatStreamPhaseStore.getState().setPhase(phase, this.session.state.chatId)
    // other windows go on waiting: the answer isn't complete
    if (phase === 'streaming') this.session.update({ answerLoading: false })
  }

  private showState(stream: NewLineStreamState): void {
    const { live, chatId } = this.session.state
    if (stream.mode !== 'new_line' || !live) return
    const phases = useChatStreamPhaseStore.getState()
    if (phases.protocol !== 'new_line') phases.confirmProtocol('new_line', chatId)
    this.telemetry?.actual?.('v2')
    const reqId = stream.historyTurnKey || stream.session?.reqId
    const request = !reqId || live.request.reqId === reqId ? live.request : { ...live.request, reqId }
    this.session.update({ live: { request, stream } })
    if (!stream.error && !stream.cancelled) this.spoken.follow(stream.pendingAnswer || stream.answer, answerId(stream))
  }

  /** The answer becomes one of the conversation's turns. */
  private finish(stream: NewLineStreamState): void {
    const { cancelled, error, answer } = stream
    this.session.update(({ turns, live }) => ({ turns: live ? finishTurn(turns, live.request, stream) : turns }))
    keepUnsent(this.session.state)
    const { telemetry } = this
    this.rest()
    const { conversationId, sid, requestId } = stream.session ?? {}
    if (cancelled || error) this.spoken.stop()
    else this.spoken.finish(answer, answerId(stream))
    if (cancelled) telemetry?.cancel?.()
    else if (error) telemetry?.error?.(error.reason)
    else if (answer.trim()) telemetry?.success?.({ chatId: conversationId, sid: sid || requestId })
    this.page.onFinish?.(cancelled || error ? '' : answerId(stream))
  }

  private async finishReturn(stream: NewLineStreamState, isCurrent: () => boolean, reload: () => Promise<boolean>) {
    if (stream.session || !stream.error) return this.finish(stream)
    const isShown = await reload().catch(() => false)
    if (!isCurrent()) return
    const isRunning = this.session.state.trees.some(({ newHistory }) => newHistory?.chatting)
    if (!isShown || isRunning) this.finish(stream)
    else this.rest()
  }

  private showLegacy(answer: LegacyAnswer): void {
    const { live, chatId } = this.session.state
    if (live) {
      useChatStreamPhaseStore.getState().confirmProtocol('legacy', chatId)
      this.telemetry?.actual?.('legacy')
      this.session.update(({ mergedList }) => ({
        live: null,
        pending: false,
        mergedList: [live.request, ...mergedList],
      }))
    }
    if (!answer.end) {
      this.session.update({ legacy: answer })
      this.spoken.follow(readableText(answer))
      if (this.session.state.answerLoading) this.tell({ loading: false })
    } else this.finishLegacy(answer)
  }

  private finishLegacy(answer: LegacyAnswer): void {
    const { telemetry } = this
    const question = this.session.state.mergedList.find((record) => record.origin === 'req')
    const record = buildAnswerRecord(answer, question)
    this.session.update((state) => ({
      ...withAnswer(state, record),
      enabled: state.enabled && !answer.isForbidden,
    }))
    keepUnsent(this.session.state)
    this.rest()
    useChatStreamPhaseStore.getState().setPhase('terminal', this.session.state.chatId)
    if (record.failure || answer.isStopped) this.spoken.stop()
    else this.spoken.finish(readableText(answer), record.sid)
    if (record.failure) telemetry?.error?.(errorTypeOf(answer))
    else if (answer.isStopped) telemetry?.cancel?.()
    else if (answer.text.trim()) telemetry?.success?.({ chatId: this.session.state.chatId, sid: record.sid })
    if (record.type === 'multi_video') void this.addCover(record)
    this.page.onFinish?.(record.failure || answer.isStopped ? '' : firstText(record.sid))
    this.page.onLegacyAnswer?.(answer, record)
  }
}

/** Of a conversation that begins with it. */
const nameOf = ({ message, imageFileList = [], chatFileList = [] }: ChatQuestionRecord): string =>
  withTemplate(message, '') || firstText(...[...imageFileList, ...chatFileList].map(({ fileName }) => fileName))

/** An answer that is sound isn't read as well. */
const readableText = ({ text, audio }: LegacyAnswer): string => (audio === null ? text : '')

function errorTypeOf({ end, refusal }: LegacyAnswer): string {
  if (end?.kind !== 'refused') return 'network_error'
  return refusal.startsWith('[geeError]') ? 'verification_error' : 'backend_error'
}
