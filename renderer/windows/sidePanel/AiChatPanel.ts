import type { RefObject } from 'react'
import { createStore } from 'zustand/vanilla'
import {
  buildReanswerQuestion,
  type ChatQuestionRecord,
  type ChatState,
  Conversation,
  type PendingQuestion,
  type PreparedRequest,
  firstText,
  isBusy,
  loadHistory,
  markAboutPages,
  showStored,
  unsentTexts,
} from '../../conversation'
import { LONGEST_QUOTE } from '../../../shared/channels/sidePanel'
import { answerStreams } from '../../../shared/service/answerStreams'
import { getBrothers, onceIdle, refuseToAsk } from '../../conversationList'
import { ask, tell } from '../../shell/host'
import { popups } from '../../shell/popups'
import type { VoiceInput } from '../../speech'
import { buildRequestForm, prepareQuestion, requestHeaders } from '../requestForm'
import { joinTexts, typedSince } from '../../shell/utilities/unsentText'

export const QUICK_ACTIONS = { 'web-summary': '网页总结', 'web-mind-map': '生成脑图' } as const
export type QuickAction = keyof typeof QUICK_ACTIONS

export interface PanelState {
  /** The last one asked for; later questions go the same way. */
  quickAction: QuickAction | null
  /** Text from the page beside the panel, for the next question. */
  quote: string
  /** How many answers the service has to the newest question. */
  branches?: number
}

const emptyPanel: PanelState = { quickAction: null, quote: '', branches: undefined }

export interface PanelQuestion {
  text: string
  quickAction?: QuickAction
  /** What the user typed for it. */
  draft?: string
}

/** The side panel's conversation: one at a time, begun with its first question. */
export class AiChatPanel {
  readonly state = createStore<PanelState>(() => emptyPanel)
  /** Each account gets a new ask box: in the old one, undo and redo would bring back what was typed. */
  readonly accountChanges = createStore(() => 0)
  readonly conversation = new Conversation({
    prepare: (pending) => this.prepare(pending),
    takeBack: ({ again }) => {
      if (!again) this.restoreInput()
    },
    failure: '桌面会话不可用，请重试',
    onName: () => tell('conversations:changed'),
    onFinish: () => tell('conversations:changed', [], this.session.state.chatId),
    // the next question begins a conversation of one's own
    onLegacyAnswer: ({ isForeign }) => {
      if (isForeign) this.session.update({ chatId: '' })
    },
  })
  readonly voice: RefObject<VoiceInput | null> = { current: null }
  private input: HTMLTextAreaElement | null = null
  /** Gives back what the last question took from the ask box. */
  private restoreInput = (): void => {}
  /** By the text of its question: what the user typed for it. */
  private readonly typed = new Map<string, string>()
  private account: unknown
  private isRenewing = false
  /** Whether the last question was refused. */
  private refusal: Promise<boolean> | undefined
  /** Address of the web page beside the panel when that question was asked: the user may turn to another one meanwhile. */
  private pageAddress = ''

  constructor() {
    let marked = ''
    this.session.subscribe(() => {
      const { chatId } = this.session.state
      if (chatId !== marked) markAboutPages((marked = chatId))
    })
  }

  get session(): Conversation['session'] {
    return this.conversation.session
  }

  /** The ask box hands over its text area. */
  takeInput(input: HTMLTextAreaElement | null): void {
    this.input = input
  }

  get draft(): string {
    return this.input?.value ?? ''
  }

  /** Text from the page beside the panel goes along with the next question. */
  takeQuote(text: string): void {
    if (text.length > LONGEST_QUOTE) void popups.message.warning(`选中的内容太长，只引用了前 ${LONGEST_QUOTE} 字`)
    const halfSign = /[\uD800-\uDBFF]$/
    this.state.setState({ quote: text.slice(0, LONGEST_QUOTE).replace(halfSign, '') })
  }

  /** Asks the question, or what stands in the ask box. A refused text stays there. */
  async handleSendBtnClick(question?: PanelQuestion): Promise<void> {
    if (await this.refuse()) return
    const { text, quickAction, draft = '' } = question ?? { text: this.draft, draft: this.draft }
    if (!text.trim()) {
      void popups.message.info('请输入询问内容')
      return
    }
    if (!this.session.state.enabled) return
    const { quote, quickAction: lastAction } = this.state.getState()
    const capability = quickAction ?? lastAction
    this.state.setState({ quickAction: capability, quote: '' })
    this.voice.current?.stopAudio()
    this.typed.set(text, draft)
    if (draft) this.writeInput(typedSince(this.draft, draft))
    this.restoreInput = () => {
      this.state.setState({ quote, quickAction: lastAction })
      this.writeInput(joinTexts(draft, this.draft))
    }
    void this.conversation.ask({ text, quote, capability: capability ?? '', pageAddress: this.pageAddress })
  }

  /** Asks the newest question once more; the new answer takes the place of the old one. */
  async reAnswerPanelQuestion(): Promise<void> {
    if (await this.refuse()) return
    const last = roundsOf(this.session.state).at(-1)
    if (!last || !this.session.state.enabled) return
    const again = buildReanswerQuestion(last.question)
    const { message: text, askedWith } = last.question
    const capability = again.requestFunctionType
    void this.conversation.ask({ text, capability, pageAddress: askedWith?.pageAddress, again, replaces: true })
  }

  /** Ends the running answer, or takes back a question that hasn't gone. */
  stopAnswer(): void {
    this.conversation.stop()
  }

  /** The conversation itself is created with its first question, which may be on its way already. */
  async handleNewDialog(): Promise<void> {
    if (this.isRenewing) return
    this.isRenewing = true
    const former = this.draft
    const isRefused = await this.refuse().finally(() => (this.isRenewing = false))
    if (isRefused) return
    // what came since belongs to the new conversation
    const typed = joinTexts(this.unsentText, typedSince(this.draft, former))
    this.resetPanel()
    this.writeInput(typed)
    this.input?.focus({ preventScroll: true }) // the pressed button goes
    void popups.message.success('新建成功！')
  }

  /** Conversations were deleted elsewhere: without its own the panel is empty, but for what waits for the next question. */
  leaveDeleted(deleted: readonly number[]): void {
    if (!deleted.map(String).includes(this.session.state.chatId)) return
    const { unsentText } = this
    this.conversation.giveUp()
    const { quote } = this.state.getState()
    this.resetConversationState()
    this.writeInput(joinTexts(unsentText, this.draft))
    this.state.setState({ quote })
  }

  /** The desk has got an answer in the same conversation. */
  async showNewest(): Promise<void> {
    const { session } = this
    const { chatId, turns, mergedList } = session.state
    try {
      const trees = await loadHistory(chatId)
      if (!trees || chatId !== session.state.chatId) return
      // something was asked here meanwhile, which the service may not have known yet
      const isOld = turns !== session.state.turns || mergedList !== session.state.mergedList
      if (isOld || isBusy(session.state)) return void onceIdle(() => void this.showNewest())
      showStored(session, trees)
      await this.countBranches()
    } catch (error) {
      console.warn('The newest answer was not loaded', error)
    }
  }

  /** The panel opens empty again, but for a question that hasn't reached the service. */
  async closePanel(): Promise<void> {
    await Promise.allSettled([this.refusal]) // a question may be about to go
    const { answerLoading, answerComplete } = this.session.state
    if (answerLoading) this.conversation.giveUp() // it may still wait for a connection
    const returned = joinTexts(this.unsentText, answerLoading && answerComplete ? this.draft : '')
    this.resetPanel()
    this.writeInput(returned)
    await window.aiChat?.toogleAiChat?.()
  }

  resetPanel(): void {
    this.resetConversationState()
    document.getSelection()?.removeAllRanges()
    this.voice.current?.stopAudio()
    this.writeInput('')
  }

  resetConversationState(): void {
    const { enabled } = this.session.state
    this.conversation.clear('')
    this.typed.clear()
    this.session.update({ enabled }) // a refusal holds for the whole life of the page
    this.state.setState(emptyPanel)
  }

  /** Call it at the start, too. What one account asked or typed isn't shown to another. */
  async handleSessionChange(): Promise<void> {
    this.conversation.giveUp()
    const account = await ask('store:get', 'account_id')
    if (!account) return // the same user may come back
    const former = this.account
    this.account = account
    if (!former || former === account) return
    this.resetPanel()
    this.accountChanges.setState((count) => count + 1, true)
  }

  /** A question may be answered anew only so many times, which the service counts. */
  async countBranches(): Promise<void> {
    const sid = newestSid(this.session.state)
    // a question that the service doesn't know can always be asked again
    this.state.setState({ branches: sid === '' ? 0 : undefined })
    if (!sid) return
    try {
      const branches = (await getBrothers(sid))?.respBrotherIds.length
      if (newestSid(this.session.state) === sid) this.state.setState({ branches })
    } catch (error) {
      console.warn('The answers to this question were not counted', error)
    }
  }

  /** What was typed for questions that never reached the service: it would end with the shown conversation. */
  private get unsentText(): string {
    return unsentTexts(this.session.state)
      .map((question) => this.typed.get(question) ?? '')
      .reduce(joinTexts, '')
  }

  private refuse(): Promise<boolean> {
    // something may have been asked here meanwhile, and would be lost
    const refusal = Promise.all([ask('tab:current'), refuseToAsk()]).then(([{ url }, isRefused]) => {
      this.pageAddress = url ?? ''
      return isRefused || isBusy(this.session.state)
    })
    this.refusal = refusal
    return refusal
  }

  private writeInput(text: string): void {
    if (this.input) this.input.value = text
  }

  private async prepare({ question, record, replaced }: PendingQuestion): Promise<PreparedRequest> {
    const { chatId } = this.session.state
    const rounds = roundsOf({ ...this.session.state, ...replaced })
    const lastSid = rounds.findLast(({ sid }) => sid)?.sid ?? ''
    // a question that never reached the service is new to it
    const asksAgain = Boolean(question.again && rounds.at(-1)?.sid)
    const form = buildRequestForm(record, { chatId, lastSid, asksAgain, now: Date.now() })
    if (record.resFunctionType === 'web-mind-map') {
      form.set('url', question.pageAddress ?? '')
      return { endpoint: answerStreams.mindMap.path, form, headers: requestHeaders(), isResumable: false }
    }
    return prepareQuestion(asksAgain ? answerStreams.askAgain.path : answerStreams.ask.path, form)
  }
}

/** The desk may have asked with files and choices that the panel doesn't know. */
export const isAskedHere = (state: ChatState): boolean => roundsOf(state).at(-1)?.question.askedWith !== undefined

export const newestSid = (state: ChatState): string | undefined => roundsOf(state).at(-1)?.sid

/** Questions, oldest first, each with the id of its answer if there is one. */
function roundsOf({ turns, mergedList }: ChatState): { question: ChatQuestionRecord; sid: string }[] {
  const newer = turns.flatMap(({ request, response }) =>
    request ? { question: request, sid: firstText(response?.sid) } : [],
  )
  const older = mergedList.flatMap((record, index) => {
    const answer = mergedList[index - 1]
    const sid = answer?.origin === 'resp' ? firstText(answer.sid) : ''
    return record.origin === 'req' ? { question: record, sid } : []
  })
  const orderOf = ({ question }: { question: ChatQuestionRecord }): number => question.conversationOrder ?? 0
  return [...newer, ...older].sort((one, other) => orderOf(one) - orderOf(other))
}
