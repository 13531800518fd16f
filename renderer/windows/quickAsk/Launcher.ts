import type { RefObject } from 'react'
import { createStore } from 'zustand/vanilla'
import {
  type ChatState,
  Conversation,
  isBusy,
  type PendingQuestion,
  type PreparedRequest,
  unsentTexts,
} from '../../conversation'
import { answerStreams } from '../../../shared/service/answerStreams'
import { readDeskAnswerState } from '../../conversationList'
import { ask, tell } from '../../shell/host'
import { handleNavigation } from '../../shell/navigation'
import { popups } from '../../shell/popups'
import { COMPOSER_MAX_LENGTH } from '../../shell/ui/composer/composerLimit'
import { answerSpeaker, type VoiceInput } from '../../speech'
import { buildRequestForm, prepareQuestion } from '../requestForm'
import { joinTexts, typedSince } from '../../shell/utilities/unsentText'

/** Until then the window stands still, so that nobody sees it shrink. */
const SHRINK_TIME = 200

interface LauncherState {
  /** Only the box for the question shows. */
  contentShow: boolean
  /** What stands in the box. */
  inputValue: string
}

/** What a question took the place of; it returns when the question can't go. */
type Former = Pick<ChatState, 'chatId' | 'turns' | 'mergedList' | 'trees' | 'enabled'> & { typed: string }

/** One question at a time, each in a conversation of its own, which the history has afterwards. */
export class Launcher {
  readonly state = createStore<LauncherState>(() => ({ contentShow: true, inputValue: '' }))
  readonly voice: RefObject<VoiceInput | null> = { current: null }
  readonly conversation: Conversation
  private former: Former | undefined
  /** It isn't known yet whether the question may be asked. */
  private isJudging = false
  /** The question has its conversation. */
  private isCreated = false
  private account: unknown

  constructor() {
    const isCreated = (): boolean => this.isCreated
    this.conversation = new Conversation({
      prepare: (pending) => this.prepare(pending),
      takeBack: () => this.restore(),
      onCreate: () => {
        this.isCreated = true
      },
      onName: () => tell('conversations:changed'),
      onFinish: () => tell('conversations:changed', [], this.session.state.chatId),
      get failure() {
        return isCreated() ? '桌面会话不可用，请重试' : '创建对话失败，请重试'
      },
    })
  }

  get session(): Conversation['session'] {
    return this.conversation.session
  }

  type(text: string): void {
    const inputValue = text.trimStart().slice(0, COMPOSER_MAX_LENGTH)
    if (inputValue.length === COMPOSER_MAX_LENGTH) void popups.message.warning('输入内容已超上限！')
    this.state.setState({ inputValue })
  }

  /** The button and Enter: they ask what stands in the box, or end the answer that is coming. */
  async sendQuickQuestion(): Promise<void> {
    if (isBusy(this.session.state)) return this.stopQuickAnswer()
    const { inputValue } = this.state.getState()
    if (!inputValue.trim()) return void popups.message.info('输入内容再来问问Ondrel吧~')
    if (handleNavigation(inputValue, 'launcher')) {
      this.state.setState({ inputValue: '' })
      return tell('quick-ask:hide')
    }
    await this.askOndrel(inputValue, inputValue)
  }

  /** The shown question once more. */
  async askAgain(): Promise<void> {
    const { turns, mergedList } = this.session.state
    const question = turns.at(-1)?.request ?? mergedList.find(({ origin }) => origin === 'req')
    if (question?.message) await this.askOndrel(question.message)
  }

  /** What the box covers can be captured, too; a conversation may be what is wanted. */
  startCapture(): void {
    if (this.state.getState().contentShow) tell('quick-ask:hide')
    tell('capture:start')
  }

  stopQuickAnswer(): void {
    this.conversation.stop()
  }

  /** Neither listens nor reads aloud any more. */
  silence(): void {
    this.voice.current?.stopAudio()
    answerSpeaker.stop()
  }

  /** A question that never reached the service is in the box again. */
  startNewQuickConversation(): void {
    this.silence()
    this.conversation.giveUp()
    this.giveBack(unsentTexts(this.session.state))
    this.conversation.clear('')
  }

  closeQuickClient(): void {
    if (this.state.getState().contentShow || !isEmpty(this.session.state)) return tell('quick-ask:hide')
    this.returnToStart()
    tell('quick-ask:shrink')
    setTimeout(() => tell('quick-ask:hide'), SHRINK_TIME)
  }

  /** The box alone, with what stands in it. */
  returnToStart(): void {
    this.startNewQuickConversation()
    this.state.setState({ contentShow: true })
  }

  /** Call it at the start, too. What one account asked or typed isn't shown to another. */
  async handleSessionChange(): Promise<void> {
    this.conversation.giveUp()
    const account = await ask('store:get', 'account_id')
    if (!account) return // the same user may come back
    const former = this.account
    this.account = account
    if (!former || former === account) return
    this.returnToStart()
    this.state.setState({ inputValue: '' })
    tell('quick-ask:shrink')
  }

  /** @param typed what the question takes from the box */
  private async askOndrel(text: string, typed = ''): Promise<void> {
    if (this.isJudging) return
    this.isJudging = true
    const { deskAnswerLoad, deskAnswerComplete } = await readDeskAnswerState().finally(() => (this.isJudging = false))
    if (deskAnswerLoad || !deskAnswerComplete || isBusy(this.session.state)) {
      return void popups.message.info('回答生成中，请稍后再试')
    }
    this.silence()
    const { chatId, turns, mergedList, trees, enabled } = this.session.state
    this.former = { chatId, turns, mergedList, trees, enabled, typed }
    this.state.setState(({ inputValue }) => ({ inputValue: typedSince(inputValue, typed) }))
    this.state.setState({ contentShow: false })
    tell('quick-ask:grow')
    this.isCreated = false
    const unsent = unsentTexts({ turns, mergedList }).filter((question) => question.trim() !== text.trim())
    this.conversation.clear('')
    // until then it can return with what this question took the place of
    void this.conversation.ask({ text, onSent: () => this.giveBack(unsent) })
  }

  private giveBack(questions: string[]): void {
    this.state.setState(({ inputValue }) => ({ inputValue: joinTexts(questions.join('\n'), inputValue) }))
  }

  private restore(): void {
    const { typed, ...conversation } = this.former ?? { typed: '' }
    this.session.update(conversation)
    this.giveBack([typed])
  }

  private prepare({ record }: PendingQuestion): Promise<PreparedRequest> {
    const form = buildRequestForm(record, { chatId: this.session.state.chatId, now: Date.now() })
    return prepareQuestion(answerStreams.ask.path, form)
  }
}

export const isEmpty = ({ turns, mergedList, live }: ChatState): boolean =>
  turns.length === 0 && mergedList.length === 0 && !live
