import { v1 as uuid } from 'uuid'
import { createStore } from 'zustand/vanilla'
import { answerStreams } from '../../../shared/service/answerStreams'
import { readDeskAnswerState } from '../../conversation'
import type { ChatQuestionRecord, NewLineTurn } from '../../conversation'
import { getDeviceToken } from '../../chat'
import { createChatList, getBrothers, renameChatListV2 } from '../../conversationList'
import { ask } from '../../shell/host'
import { popups } from '../../shell/popups'
import { tellFailure } from '../../shell/tellFailure'
import { getDesktopBusinessClientType, trackDesktopEvent } from '../../shell/statistics'
import { PanelAnswer } from './PanelAnswer'
import { emptyPanel, newTurn, type PanelState, type QuickAction } from './panelState'
import { buildRequestForm, requestHeaders } from './requestForm'

const NAME_LENGTH = 30

export interface PanelQuestion {
  text: string
  quickAction?: QuickAction
  /** What the user typed for it. */
  draft?: string
}

interface Asked {
  request: Pick<ChatQuestionRecord, 'message' | 'quote'>
  /** The conversation up to the question. */
  before: NewLineTurn[]
  /** The last answer is to be given anew. */
  asksAgain?: boolean
  /** Undoes the asking, as long as the question hasn't gone. */
  takeBack: () => void
}

/** The side panel's conversation: one at a time, begun with its first question. */
export class AiChatPanel {
  readonly state = createStore<PanelState>(() => ({ ...emptyPanel, locked: false }))
  private input: HTMLTextAreaElement | null = null
  /** Work that waits for something drops its result when this has changed. */
  private generation = 0
  private answer: PanelAnswer | undefined
  private takeBack: (() => void) | undefined
  private lastSid = ''
  private account: unknown

  /** The ask box hands over its text area. */
  takeInput(input: HTMLTextAreaElement | null): void {
    this.input = input
  }

  get draft(): string {
    return this.input?.value ?? ''
  }

  /** An answer runs here or on the desk. */
  async isAnswerBusy(): Promise<boolean> {
    const { deskAnswerLoad, deskAnswerComplete, deskPptGenProcess } = await readDeskAnswerState()
    return deskAnswerLoad || !deskAnswerComplete || deskPptGenProcess === 'outline' || !this.state.getState().complete
  }

  /** Asks the question, or what stands in the ask box. A refused text stays there. */
  async handleSendBtnClick(question?: PanelQuestion): Promise<void> {
    if (await this.refuseWhileBusy()) return
    const { text, quickAction, draft = '' } = question ?? { text: this.draft, draft: this.draft }
    if (!text.trim()) {
      void popups.message.info('请输入询问内容')
      return
    }
    const { turns, quote, quickAction: lastAction, locked } = this.state.getState()
    if (locked) return
    this.state.setState({ quickAction: quickAction ?? lastAction, quote: '' })
    if (draft) this.writeInput('')
    await this.appendPanelQuestion({
      request: { message: text, quote },
      before: turns,
      takeBack: () => {
        this.state.setState({ turns, quote, quickAction: lastAction })
        if (!this.draft) this.writeInput(draft)
      },
    })
  }

  /** Asks the newest question once more; the new answer takes the place of the old one. */
  async reAnswerPanelQuestion(): Promise<void> {
    if (await this.refuseWhileBusy()) return
    const { turns, locked } = this.state.getState()
    const last = turns.at(-1)
    if (!last?.request || locked) return
    await this.appendPanelQuestion({
      request: last.request,
      before: turns.slice(0, -1),
      // a question that never reached the service is new to it
      asksAgain: Boolean(last.response?.sid),
      takeBack: () => this.state.setState({ turns }),
    })
  }

  /** Ends the running answer, or takes back a question that hasn't gone. */
  stopAnswer(): void {
    if (this.takeBack) this.withdraw()
    else void this.answer?.stop()
  }

  async handleNewDialog(): Promise<void> {
    if (await this.refuseWhileBusy()) return
    this.resetPanel()
    const isCurrent = this.supersede()
    try {
      const created = await createChatList()
      if (!isCurrent() || !created) return
      this.state.setState({ chatId: String(created.id) })
      void popups.message.success('新建成功！')
    } catch (error) {
      if (isCurrent()) tellFailure(error, '创建失败')
    }
  }

  async closePanel(): Promise<void> {
    this.resetPanel()
    await window.aiChat?.toogleAiChat?.()
  }

  resetPanel(): void {
    this.resetConversationState()
    document.getSelection()?.removeAllRanges()
    this.writeInput('')
  }

  resetConversationState(): void {
    this.supersede()
    this.lastSid = ''
    this.state.setState(emptyPanel)
  }

  /** The signed-in session has changed. What one account asked isn't shown to another. */
  async handleSessionChange(): Promise<void> {
    if (this.takeBack) this.withdraw()
    if (!this.state.getState().complete) this.answer?.giveUp()
    const isCurrent = this.supersede()
    const isEmpty = this.state.getState().turns.length === 0
    if (isEmpty || (await ask('store:get', 'account_id')) === this.account) return
    if (isCurrent()) this.resetPanel()
  }

  /** Gives up what runs. The result tells as long as nothing newer took its place. */
  supersede(): () => boolean {
    const turn = ++this.generation
    this.answer?.dispose()
    this.answer = undefined
    this.takeBack = undefined
    return () => turn === this.generation
  }

  private writeInput(text: string): void {
    if (this.input) this.input.value = text
  }

  private async refuseWhileBusy(): Promise<boolean> {
    // another question may have been accepted while the desk was asked
    const isBusy = (await this.isAnswerBusy()) || !this.state.getState().complete
    if (isBusy) void popups.message.warning('回答中，请稍后再试')
    return isBusy
  }

  private withdraw(): void {
    const { takeBack } = this
    this.supersede()
    this.state.setState({ loading: false, complete: true })
    takeBack?.()
  }

  /** Shows the question at once and sends it when device and conversation are known. */
  private async appendPanelQuestion({ request, before, asksAgain = false, takeBack }: Asked): Promise<void> {
    const isCurrent = this.supersede()
    this.takeBack = takeBack
    const { message, quote } = request
    const question: ChatQuestionRecord = {
      origin: 'req',
      id: `${uuid()}AIChat`,
      message,
      quote,
      resFunctionType: this.state.getState().quickAction ?? '',
    }
    this.state.setState({ turns: [...before, newTurn(question)], loading: true, complete: false })
    try {
      const [deviceToken, chatId] = await Promise.all([
        getDeviceToken(),
        this.openConversation(before.length === 0 ? message : '', isCurrent),
      ])
      const facts = { chatId, lastSid: this.lastSid, deviceToken, asksAgain, now: Date.now() }
      if (isCurrent()) await this.sendPanelChatRequest(buildRequestForm(question, facts), isCurrent)
    } catch (error) {
      if (!isCurrent()) return
      this.withdraw()
      tellFailure(error, '桌面会话不可用，请重试')
    }
  }

  /** @param firstQuestion names the conversation; empty for later ones */
  private async openConversation(firstQuestion: string, isCurrent: () => boolean): Promise<string> {
    this.account = await ask('store:get', 'account_id')
    const known = this.state.getState().chatId
    const chatId = known || String((await createChatList())?.id ?? '')
    if (!chatId) throw new Error('The service made no conversation')
    if (!isCurrent()) return chatId
    this.state.setState({ chatId })
    if (firstQuestion) {
      const chatListName = firstQuestion.slice(0, NAME_LENGTH)
      renameChatListV2({ chatListId: chatId, chatListName, autoRename: true }).catch((error: unknown) =>
        console.warn('The conversation was not named', error),
      )
    }
    return chatId
  }

  private async sendPanelChatRequest(form: FormData, isCurrent: () => boolean): Promise<void> {
    const isMindMap = this.state.getState().quickAction === 'web-mind-map'
    const clientType = isMindMap ? undefined : await getDesktopBusinessClientType()
    if (clientType) {
      form.set('clientType', clientType)
      form.set('options', JSON.stringify({ chatOption: { routeVersion: 'v2' } }))
    } else form.set('url', (await ask('tab:current')).url ?? '')
    if (!isCurrent()) return

    this.takeBack = undefined
    const startedAt = performance.now()
    const answer = new PanelAnswer(form, requestHeaders(clientType), {
      onOpen: () => this.changeAnswer({ streaming: true }),
      onChange: (change) => {
        this.changeAnswer(change)
        if (!change.streaming) this.finishAnswer(performance.now() - startedAt)
      },
      onForbidden: () => this.state.setState({ locked: true }),
    })
    this.answer = answer
    if (isMindMap) return void answer.read()
    void trackDesktopEvent('GENERAL_CHAT_SEND_ACCEPTED')
    answer.follow(form.has('edit') ? answerStreams.askAgain.path : answerStreams.ask.path)
  }

  /** The running answer is always the last one. */
  private changeAnswer(change: Partial<NewLineTurn>): void {
    this.state.setState(({ turns }) => ({
      loading: false,
      turns: turns.map((turn, index) => (index === turns.length - 1 ? { ...turn, ...change } : turn)),
    }))
  }

  private finishAnswer(responseTime: number): void {
    this.state.setState({ complete: true })
    const { answer, error, cancelled, response } = this.state.getState().turns.at(-1) ?? {}
    if (answer?.trim() && !error && !cancelled) {
      void trackDesktopEvent('desktop_chat_response_complete', { response_time_ms: responseTime })
    }
    if (response?.sid) void this.countBranches((this.lastSid = response.sid))
  }

  /** A question may be answered anew only so many times, which the service counts. */
  private async countBranches(sid: string): Promise<void> {
    try {
      const branchCount = (await getBrothers(sid))?.respBrotherIds.length
      const { response } = this.state.getState().turns.at(-1) ?? {}
      if (response?.sid === sid) this.changeAnswer({ response: { ...response, branchCount } })
    } catch (error) {
      console.warn('The answers to this question were not counted', error)
    }
  }
}
