import { getDefaultStore } from 'jotai'
import {
  type ChatSession,
  Conversation,
  curDialogRound,
  emptyChat,
  holdQuestion,
  isBusy,
  openDraft,
  type Question,
} from '../conversation'
import { adoptConversation, cancelOpening, dialogListAtom, refreshConversations } from '../conversationList'
import { tell } from '../shell/host'
import { answerSpeaker } from '../speech'
import type { ChatWindowProps } from './chatWindowProps'
import { countSuccess, hideShareHint } from './actions/shareHint'
import { finishAnswer } from './finishAnswer'
import { getHistory } from './history/getHistory'
import { bindAgentFiles } from './request/agentFiles'
import { prepareRequest } from './request/prepareRequest'
import { clearRecommendQlist } from './widgets/goingOn/recommendQuestions'

/** The chat page's own way with its conversation. One lives as long as the page is shown. */
export class ChatPage {
  readonly conversation = new Conversation({
    prepare: async (pending) => {
      await bindAgentFiles(this, pending.question)
      return prepareRequest(this.session.state, pending)
    },
    takeBack: ({ again, text, giveBack }) => {
      this.releaseQuestion()
      if (again) return
      if (giveBack) giveBack()
      else this.returnToComposer(text)
    },
    failure: '创建失败，请稍后重试',
    speaker: answerSpeaker,
    onFinish: (sid) => {
      tell('history:list-changed')
      tell('conversations:changed', [], this.session.state.chatId)
      countSuccess(sid)
    },
    onLegacyAnswer: (answer, record) => finishAnswer(this, answer, record),
    onCreate: adoptConversation,
    onName: () => void this.refreshList(),
    onOpen: (isFirst) => {
      // the conversation moves to the top of the list, or comes into it if it couldn't be loaded before
      const isListed = getDefaultStore()
        .get(dialogListAtom)
        .some(({ id }) => String(id) === this.session.state.chatId)
      const isOnTop = isListed && getDefaultStore().get(curDialogRound) > 1
      if (!isFirst && !isOnTop) void this.refreshList()
    },
  })
  /** Counts loads of the history: the newest one holds. */
  loads = 0
  /** Of the composer; its value is the text of the next question. */
  private input: HTMLTextAreaElement | null = null
  private send = (): void => {}
  /** The last question has gone or was taken back, so it need not be kept for a later page. */
  private releaseQuestion = (): void => {}

  constructor(
    /** As the desk last drew the page. */
    public desk: ChatWindowProps,
  ) {}

  get session(): Conversation['session'] {
    return this.conversation.session
  }

  follow(desk: ChatWindowProps): void {
    this.desk = desk
  }

  ask(question: Question): void {
    hideShareHint()
    clearRecommendQlist()
    cancelOpening() // who asks here stays here
    this.loads++ // what is still being loaded doesn't know the question
    this.session.update({ history: emptyChat.history })
    this.releaseQuestion = holdQuestion(this.session.state.chatId, question)
    void this.conversation.ask(question).finally(this.releaseQuestion)
  }

  /** The composer hands over its text area. @param send as its button does */
  takeComposer(input: HTMLTextAreaElement | null, send: () => void): void {
    this.input = input
    this.send = send
  }

  /** Sends what stands in the composer, once its files are there. */
  async sendDraft(): Promise<void> {
    const draft = openDraft()
    await Promise.all([draft.files.whenArrived(), draft.pictures.whenArrived()])
    if (draft === openDraft()) this.send()
  }

  /** @param blank from where to where the user is to fill it in first */
  writePrompt(text: string, blank: readonly [number, number] = [text.length, text.length]): void {
    openDraft().setText(text)
    this.input?.focus()
    this.input?.setSelectionRange(...blank)
  }

  /** Gives a text back that didn't go, unless the user has begun another one. */
  returnToComposer(text: string): void {
    if (openDraft().isBlank) openDraft().setText(text)
  }

  /**
   * Shows the conversation as the service has it, once nothing is being answered: a question on its way would stand there
   * twice. True when it is shown.
   */
  async reload(): Promise<boolean> {
    const { session } = this
    const { chatId } = session.state
    await onceAtRest(session)
    return chatId === session.state.chatId && getHistory(this)
  }

  /** The conversation list follows what happened here. */
  async refreshList(): Promise<void> {
    await refreshConversations({ changed: true }).catch((error: unknown) =>
      console.warn('The list was not loaded', error),
    )
  }
}

const onceAtRest = (session: ChatSession): Promise<void> =>
  new Promise((resolve) => {
    const judge = (): void => {
      if (isBusy(session.state)) return
      end()
      resolve()
    }
    const end = session.subscribe(judge)
    judge()
  })
