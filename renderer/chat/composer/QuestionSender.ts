import { getDefaultStore } from 'jotai'
import { buttonsInfo, inspectText } from '../../conversation'
import { failureText } from '../../shell/api'
import { currentChatId, tellAnswering, useBotStore } from '../../conversationList'
import { askPptTemplateType, usePptTabStore } from '../../slides'
import { askPromptsVisible, contentInfoOne, questionAtom } from './state'
import { attachedFilesAtom, clearAttachments } from '../../uploads'
import { isEbgPageAtom } from '../../shell/state/account'
import { pictureBookLoadingAtom } from '../../plugins'
import { ask } from '../../shell/host'
import { popups } from '../../shell/popups'
import { prepareWriting, useGenerateConfigStore } from './brandedWriting'
import { persistedLocale } from '../../shell/texts/locale'
import { handleNavigation } from '../../shell/navigation'
import { hasPicturesAtom, uploadStateAtom } from './attachments'
import { NO_CAPABILITY, withTemplate } from './capability/capabilities'
import { prepareService } from './capability/serviceType'
import { finishSend, type FunctionSelection } from './functionSelection'
import { gatherQuestion } from './gatherQuestion'
import { isAnswering, type AskWindowProps } from './props'
import { writeQuestion } from './questionText'
import { isLastSent, rememberSent } from './sentQuestion'
import { tellRefusal } from './refusals'
import { judgeSend, type SendFacts } from './sendGuard'
import { buildTaskPrompt, checkTaskValues } from './taskPrompts'
import { composerTexts } from './texts'

/** Milliseconds in which the same text asked again is the same question: a double click, a held key. */
const REPEAT_MS = 1000
/** Milliseconds after which a question that still waits is shown as such: most have gone by then, and draw nothing. */
const SHOWN_AFTER_MS = 50

const { get, set } = getDefaultStore()

/** Brings the composer's question to the chat page: what the capability needs first, the checks, then the question. */
export class QuestionSender {
  selection: FunctionSelection | null = null
  /** Raised by every request to send and by whatever makes the waiting one void. */
  private turn = 0
  private isBusy = false
  private showing: ReturnType<typeof setTimeout> | undefined
  private last = { text: '', at: -REPEAT_MS }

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
    const text = input.value
    const isRepeated = text === this.last.text && performance.now() - this.last.at < REPEAT_MS && isLastSent(text)
    if (this.isBusy || isRepeated) return
    if (handleNavigation(input.value, 'desk')) {
      input.select() // what is typed after the return takes its place
      return
    }
    set(askPromptsVisible, false)
    const turn = ++this.turn
    this.setBusy(true)
    try {
      if ((await isPrepared(this.chat, text)) && turn === this.turn) await this.send(input, text)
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

  /** @param text as it stood when the user sent it; what is typed since belongs to the next question */
  private async send(input: HTMLTextAreaElement, text: string): Promise<void> {
    const turn = this.turn
    const verdict = judgeSend(readFacts(this.chat, text))
    if (verdict === 'wait') return
    if (verdict === 'recover') {
      // else it would wait here for the user's return as well
      if (this.chat.handleRecoverBySendMsg(text.trim())) writeQuestion(input, '')
      return
    }
    if (verdict !== 'send') {
      tellRefusal(verdict)
      if (verdict === 'noSlideTemplate') input.focus()
      return
    }
    if (get(isEbgPageAtom) && !(await inspectComposerText(input, text.trim()))) return
    if (turn === this.turn) await this.applyTaskTemplate(input, text)
  }

  private async applyTaskTemplate(input: HTMLTextAreaElement, text: string): Promise<void> {
    const { chat } = this
    const capability = get(buttonsInfo)
    const topic = capability.buttonsName === 'image_generation' ? withTemplate(text, '') : text
    const prompt = buildTaskPrompt(topic, get(contentInfoOne), capability.buttonsName, persistedLocale)
    const sent = {
      chatId: get(currentChatId),
      capability,
      selection: this.selection,
      prompt: prompt ?? text,
      fileId: get(attachedFilesAtom)[0]?.fileId,
    }
    rememberSent({ text, prompt: prompt || text, capability })
    const accepted = await chat.handleSendBtnClick({
      ...gatherQuestion(prompt || text, capability.buttonsName),
      onSent: (createdChatId) => finishSend(sent, createdChatId),
    })
    if (!accepted) return
    this.last = { text, at: performance.now() }
    clearAttachments()
    set(buttonsInfo, NO_CAPABILITY)
    if (input.value === text) writeQuestion(input, '') // else it is the next question already
    input.blur()
  }
}

const questionText = (): string => {
  const question = get(questionAtom)
  return typeof question === 'string' ? question : ''
}

/** Whether the user is signed in and the capability has what it needs. */
async function isPrepared(chat: AskWindowProps, text: string): Promise<boolean> {
  if (!(await ask('store:get', 'ssoSessionId'))) return false
  const makesPictureBooks = useBotStore.getState().botDetailInfo?.channel === 'pictureBook'
  if (makesPictureBooks && get(pictureBookLoadingAtom)) {
    tellAnswering()
    return false
  }
  if (makesPictureBooks && chat.startCreateFlag === false) {
    void popups.message.info('请先选择角色形象')
    return false
  }
  const { buttonsName } = get(buttonsInfo)
  if (!(await prepareService(buttonsName))) return false
  if (buttonsName === 'zq_melvar' && !(await prepareWriting(text))) return false
  return (await chat.places?.preparations?.[buttonsName]?.(chat)) ?? true
}

function readFacts(chat: AskWindowProps, text: string): SendFacts {
  const capability = get(buttonsInfo)
  return {
    isEnabled: chat.dialogEnable !== 0,
    isAnswering: isAnswering(chat),
    capability,
    // a template alone asks nothing
    text: withTemplate(text, ''),
    question: withTemplate(questionText(), ''),
    hasPictures: get(hasPicturesAtom),
    firstFileName: get(attachedFilesAtom)[0]?.fileName ?? '',
    ...get(uploadStateAtom),
    hasTaskValues: checkTaskValues(get(contentInfoOne), capability.buttonsName),
    isMatchingWriting: useGenerateConfigStore.getState().generateConfig,
    isSlideTab: usePptTabStore.getState().pptActiveTab === 'advanced',
    hasSlideTemplate: Boolean(get(askPptTemplateType)),
    agentChannel: useBotStore.getState().botDetailInfo?.channel ?? '',
  }
}

/** Whether the service lets the text through. */
async function inspectComposerText(input: HTMLTextAreaElement, text: string): Promise<boolean> {
  try {
    const isAllowed = await inspectText(text)
    if (isAllowed !== false) return isAllowed === true
    void popups.message.info(composerTexts.inspectText)
    if (input.value.trim() === text) writeQuestion(input, '')
  } catch (error) {
    const reason = failureText(error, '系统异常')
    if (reason) void popups.message.info(reason)
  }
  return false
}
