import { getDefaultStore } from 'jotai'
import type { Id } from '../../../shared/service/endpoint'
import { type ChatDraft, inspectText, openDraft, pictureBookLoadingAtom } from '../../conversation'
import { failureText } from '../../shell/api'
import { currentChatId, tellAnswering, useBotStore } from '../../conversationList'
import { askPromptsVisible } from './state'
import { isEbgPageAtom } from '../../shell/state/account'
import { ask } from '../../shell/host'
import { popups } from '../../shell/popups'
import { prepareWriting } from './brandedWriting'
import { handleNavigation } from '../../shell/navigation'
import { prepareService } from './capability/serviceType'
import { saveBeginning } from './saveBeginning'
import { isAnswering, type AskWindowProps } from './props'
import { composerTexts } from './texts'

/** Milliseconds after which a question that still waits is shown as such: most have gone by then, and draw nothing. */
const SHOWN_AFTER_MS = 50

const { get, set } = getDefaultStore()

/** Brings the composer's question to the chat page: what the capability needs first, the checks, then the question. */
export class QuestionSender {
  /** Raised by every request to send and by whatever makes the waiting one void. */
  private turn = 0
  private isBusy = false
  private showing: ReturnType<typeof setTimeout> | undefined

  constructor(
    /** As the composer was last drawn. */
    private chat: AskWindowProps,
    private readonly onBusyChange: (isBusy: boolean) => void,
  ) {}

  follow(chat: AskWindowProps): void {
    this.chat = chat
  }

  get isAnswering(): boolean {
    return isAnswering(this.chat)
  }

  /** @param text as it stood when the user sent it: what was typed since belongs to the next question */
  async submit(text = openDraft().text): Promise<void> {
    if (this.isBusy) return
    const draft = openDraft()
    if (handleNavigation(text, 'desk')) return draft.setText(draft.textBehind(text))
    set(askPromptsVisible, false)
    const turn = ++this.turn
    this.setBusy(true)
    try {
      if ((await isPrepared(() => this.chat, draft)) && turn === this.turn) await this.send(draft, text)
    } finally {
      if (turn === this.turn) this.setBusy(false)
    }
  }

  /** Gives up the question that waits; true when there was one. */
  cancel(): boolean {
    const wasBusy = this.isBusy
    this.turn++
    this.setBusy(false)
    return wasBusy
  }

  private setBusy(isBusy: boolean): void {
    if (this.isBusy === isBusy) return
    this.isBusy = isBusy
    clearTimeout(this.showing)
    if (isBusy) this.showing = setTimeout(() => this.onBusyChange(true), SHOWN_AFTER_MS)
    else this.onBusyChange(false)
  }

  private async send(draft: ChatDraft, text: string): Promise<void> {
    const turn = this.turn
    if (this.chat.dialogEnable === 0) {
      this.chat.handleRecoverBySendMsg(text.trim())
      return
    }
    const refusal = isAnswering(this.chat) ? '' : this.chat.refusal?.(draft, text)
    if (refusal) void popups.message.info(refusal)
    if (refusal !== undefined) return
    if (get(isEbgPageAtom) && !(await inspectComposerText(draft, text.trim()))) return
    if (turn !== this.turn || !(await prepareConversation(draft))) return
    if (turn === this.turn) await this.ask(draft, text)
  }

  private async ask(draft: ChatDraft, text: string): Promise<void> {
    const chatId = get(currentChatId)
    const { question, giveBack } = draft.take(text)
    const onSent = (createdChatId?: Id): void => saveBeginning(question, chatId, createdChatId)
    if (!(await this.chat.handleSendBtnClick({ ...question, onSent }))) giveBack()
  }
}

/**
 * Whether the user is signed in and the capability has what it needs.
 * @param chat the composer as it is drawn by then: what is waited for changes it
 */
async function isPrepared(chat: () => AskWindowProps, draft: ChatDraft): Promise<boolean> {
  if (!(await ask('store:get', 'ssoSessionId'))) return false
  await chat().whenLoaded?.()
  await chat().places?.beforeQuestion?.()
  const makesPictureBooks = useBotStore.getState().botDetailInfo?.channel === 'pictureBook'
  if (makesPictureBooks && get(pictureBookLoadingAtom)) {
    tellAnswering()
    return false
  }
  if (makesPictureBooks && chat().startCreateFlag === false) {
    void popups.message.info('请先选择角色形象')
    return false
  }
  const { buttonsName } = draft.now.capability
  return (await chat().places?.preparations?.[buttonsName]?.(chat())) ?? true
}

/** What the service must know of the conversation before its question comes. False: it can't go, and the user was told. */
async function prepareConversation(draft: ChatDraft): Promise<boolean> {
  const { buttonsName } = draft.now.capability
  return (await prepareService(draft)) && (buttonsName !== 'zq_melvar' || (await prepareWriting(draft)))
}

/** Whether the service lets the text through. */
async function inspectComposerText(draft: ChatDraft, text: string): Promise<boolean> {
  try {
    const isAllowed = await inspectText(text)
    if (isAllowed !== false) return isAllowed === true
    void popups.message.info(composerTexts.inspectText)
    if (draft.now.text.trim() === text) draft.setText('')
  } catch (error) {
    const reason = failureText(error, '系统异常')
    if (reason) void popups.message.info(reason)
  }
  return false
}
