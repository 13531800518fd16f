import { getDefaultStore } from 'jotai'
import { failureText } from '../../shell/api'
import { inspectText } from '../../conversation'
import { askPptTemplateType } from '../../slides'
import { askPromptsVisible, contentInfoOne, questionAtom } from './state'
import { buttonsInfo } from '../../conversation'
import { chatUploadFilesAtom } from '../../uploads'
import { currentChatId } from '../../conversationList'
import { isEbgPageAtom } from '../../shell/state/account'
import { pictureBookLoadingAtom } from '../../plugins'
import { eventBus } from '../../shell/eventBus'
import { ask } from '../../shell/host'
import { popups } from '../../shell/popups'
import { useBotStore } from '../../conversationList'
import { useGenerateConfigStore } from './writingMatch'
import { usePptTabStore } from '../../slides'
import { persistedLocale } from '../../shell/texts/locale'
import { handleNavigation } from '../../shell/navigation'
import { hasPicturesAtom, uploadStateAtom } from './attachments'
import { NO_CAPABILITY } from './capabilities'
import { finishSend, type FunctionSelection } from './functionSelection'
import { gatherQuestion } from './gatherQuestion'
import { isAnswering, type AskWindowProps } from './props'
import { writeQuestion } from './questionText'
import { tellRefusal } from './refusals'
import { judgeSend, type SendFacts } from './sendGuard'
import { buildTaskPrompt, checkTaskValues } from './taskPrompts'
import { composerTexts } from './texts'

/** Requests to send within this time, in ms, send one question. */
const SEND_DELAY = 1000

const { get, set } = getDefaultStore()

/** Brings the composer's question to the chat page: what the capability needs first, the checks, then the question. */
export class QuestionSender {
  selection: FunctionSelection | null = null
  /** Raised by every request to send and by whatever makes the waiting one void. */
  private turn = 0
  private isBusy = false
  /** From here on the question may have been accepted: a second request would ask it twice. */
  private isAsking = false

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

  async submit(input: HTMLTextAreaElement): Promise<void> {
    if (this.isAsking) return
    if (handleNavigation(input.value, 'desk')) {
      input.select() // what is typed after the return takes its place
      return
    }
    set(askPromptsVisible, false)
    const turn = ++this.turn
    this.setBusy(true)
    try {
      if (!(await isPrepared(this.chat))) return
      await new Promise((resolve) => setTimeout(resolve, SEND_DELAY))
      if (turn !== this.turn) return
      this.isAsking = true
      await this.send(input)
    } finally {
      if (turn === this.turn) this.rest()
    }
  }

  /** Gives up the question that waits; true when there was one. */
  cancel(): boolean {
    const wasBusy = this.isBusy
    this.turn++
    this.rest()
    return wasBusy
  }

  private rest(): void {
    this.isAsking = false
    this.setBusy(false)
  }

  private setBusy(isBusy: boolean): void {
    if (this.isBusy === isBusy) return
    this.isBusy = isBusy
    this.onBusyChange(isBusy)
  }

  private async send(input: HTMLTextAreaElement): Promise<void> {
    const turn = this.turn
    const verdict = judgeSend(readFacts(this.chat, input))
    if (verdict === 'wait') return
    if (verdict === 'recover') {
      // else it would wait here for the user's return as well
      if (this.chat.handleRecoverBySendMsg(input.value.trim())) writeQuestion(input, '')
      return
    }
    if (verdict !== 'send') {
      tellRefusal(verdict)
      if (verdict === 'noSlideTemplate') {
        eventBus.emit('deletFiles')
        input.focus()
      }
      return
    }
    if (get(isEbgPageAtom) && !(await inspectComposerText(input))) return
    if (turn === this.turn) await this.applyTaskTemplate(input)
  }

  private async applyTaskTemplate(input: HTMLTextAreaElement): Promise<void> {
    const { chat } = this
    const capability = get(buttonsInfo)
    const text = input.value
    const prompt = buildTaskPrompt(questionText(), get(contentInfoOne), capability.buttonsName, persistedLocale)
    const sent = {
      chatId: get(currentChatId),
      capability,
      selection: this.selection,
      prompt: prompt ?? '',
      fileId: get(chatUploadFilesAtom)[0]?.fileId,
    }
    const accepted = await chat.handleSendBtnClick({
      ...gatherQuestion(prompt || text, capability.buttonsName),
      onSent: (createdChatId) => finishSend(sent, createdChatId),
    })
    if (!accepted) return
    set(buttonsInfo, NO_CAPABILITY)
    chat.setJumpOriginItem?.(null)
    chat.setHaveJumpBotAutoSendRef?.(true)
    if (input.value === text) writeQuestion(input, '') // else it is the next question already
    input.blur()
  }
}

const questionText = (): string => {
  const question = get(questionAtom)
  return typeof question === 'string' ? question : ''
}

/** Whether the user is signed in and the capability has what it needs. */
async function isPrepared(chat: AskWindowProps): Promise<boolean> {
  if (!(await ask('store:get', 'ssoSessionId'))) return false
  const makesPictureBooks = useBotStore.getState().botDetailInfo?.channel === 'pictureBook'
  if (makesPictureBooks && (get(pictureBookLoadingAtom) || !chat.startCreateFlag)) return false
  return (await chat.places?.preparations?.[get(buttonsInfo).buttonsName]?.(chat)) ?? true
}

function readFacts(chat: AskWindowProps, input: HTMLTextAreaElement): SendFacts {
  const capability = get(buttonsInfo)
  return {
    isEnabled: chat.dialogEnable !== 0,
    isAnswering: isAnswering(chat),
    capability,
    text: input.value,
    question: questionText(),
    hasPictures: get(hasPicturesAtom),
    firstFileName: get(chatUploadFilesAtom)[0]?.fileName ?? '',
    ...get(uploadStateAtom),
    hasTaskValues: checkTaskValues(get(contentInfoOne), capability.buttonsName),
    isMatchingWriting: useGenerateConfigStore.getState().generateConfig,
    isSlideTab: usePptTabStore.getState().pptActiveTab === 'advanced',
    hasSlideTemplate: Boolean(get(askPptTemplateType)),
    agentChannel: useBotStore.getState().botDetailInfo?.channel ?? '',
  }
}

/** Whether the service lets the text through. */
async function inspectComposerText(input: HTMLTextAreaElement): Promise<boolean> {
  const text = input.value.trim()
  try {
    const isAllowed = await inspectText(text)
    if (input.value.trim() !== text) return await inspectComposerText(input) // what goes is what was inspected
    if (isAllowed !== false) return isAllowed === true
    void popups.message.info(composerTexts.inspectText)
    writeQuestion(input, '')
  } catch (error) {
    const reason = failureText(error, '系统异常')
    if (reason) void popups.message.info(reason)
  }
  return false
}
