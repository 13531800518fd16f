import { getDefaultStore } from 'jotai'
import { createStore } from 'zustand/vanilla'
import type { Id } from '../../shared/service/endpoint'
import { loadHistoryAhead, openDraft, waitsForUser } from '../conversation'
import type { AskThere } from '../chat'
import {
  cancelOpening,
  currentBotId,
  currentChatId,
  deskModeAtom,
  type DeskMode,
  forgetConversations,
  isAnswering,
  mayLeave,
  onceIdle,
  onceSent,
  onConversationChange,
  type OpenableConversation,
  type Companion,
  type CompanionChat,
  useAiCharacterStore,
  openCompanion,
  openConversation,
  refreshConversations,
  refuseToLeave,
  reportHandedOver,
  startNewConversation,
} from '../conversationList'
import { isTold } from '../shell/api'
import { eventBus } from '../shell/eventBus'
import { popups } from '../shell/popups'
import { trackDesktopEvent } from '../shell/statistics'
import { joinTexts } from '../shell/utilities/unsentText'
import { isWriting } from '../shell/useHold'
import { usePersonalSpace } from '../space'
import type { UploadType } from '../uploads'
import type { Capability, CatalogOptions } from '../work'
import { type DeskState, emptyPages, initialDesk, showConversation, showSurface, surfaceOf } from './deskState'
import type { Surface } from './titlebarLayout'

const forComposer = () => import('./forComposer')

const atoms = getDefaultStore()

/** In milliseconds. What was written and sent is being answered by the next look. */
const WRITING_INTERVAL = 500

/** What the user, other windows and the pages on the desk can do with it. One lives as long as the desk's page. */
export class WorkbenchDesk {
  readonly state = createStore<DeskState>()(() => initialDesk)

  private session = 0
  private questions = 0
  private endings: (() => void)[] = []
  /** Those of other windows go one after another. */
  private handedOver = Promise.resolve()
  private newest: unknown

  /** Opens in work mode on a new conversation. */
  start(): void {
    this.endings = [
      onConversationChange((change) => this.state.setState(showConversation(change))),
      // one that comes with an `ask` stands in the composer already
      this.state.subscribe(({ incomingQuestion }) =>
        reportHandedOver(incomingQuestion !== null && !incomingQuestion.ask),
      ),
    ]
    atoms.set(deskModeAtom, 'work')
    this.state.setState({ ready: true })
    void this.reloadHistory()
  }

  /** What is still on its way for this desk comes too late. */
  end(): void {
    for (const end of this.endings) end()
    reportHandedOver(false)
    cancelOpening()
    this.session++
  }

  get surface(): Surface {
    return surfaceOf(this.state.getState(), usePersonalSpace.getState().isShowSpace)
  }

  /** False: refused, because an answer is running. */
  newTask(mode: DeskMode = 'work'): boolean {
    if (refuseToLeave()) return false
    void trackDesktopEvent('chat_top_popup_new')
    startNewConversation({ mode })
    this.state.setState(emptyPages)
    return true
  }

  /** The way back to the conversation; a click on the mode of an untouched new one changes nothing. False: refused. */
  async selectMode(mode: DeskMode): Promise<boolean> {
    const isUntouched = !atoms.get(currentChatId) && !this.state.getState().readOnlyRecord
    const isCurrent = mode === atoms.get(deskModeAtom)
    if (isCurrent && (this.surface !== 'conversation' || isUntouched)) {
      this.show('conversation')
      return true
    }
    return (await mayLeave({ chatId: '', mode })) && this.newTask(mode)
  }

  toggleSidebar(): void {
    this.state.setState(({ sidebarCollapsed }) => ({ sidebarCollapsed: !sidebarCollapsed }))
  }

  /** Folds the sidebar. Returns what brings it back. */
  makeRoom(): (() => void) | undefined {
    if (this.state.getState().sidebarCollapsed) return undefined
    this.state.setState({ sidebarCollapsed: true })
    return () => this.state.setState({ sidebarCollapsed: false })
  }

  async openSurface(surface: Surface): Promise<void> {
    if (await mayLeave()) this.show(surface)
  }

  toggleAllHistory(): void {
    void this.openSurface(this.state.getState().allHistoryOpen ? 'conversation' : 'history')
  }

  openCatalog(catalogOptions: CatalogOptions): void {
    this.state.setState({ catalogOptions })
    this.show('catalog')
  }

  closeCatalog(): void {
    this.state.setState({ catalogOpen: false })
  }

  takeCapability(capability: Capability): void {
    if (atoms.get(deskModeAtom) === 'chat' && !this.newTask('work')) return
    this.state.setState({ incomingCapability: { ...capability, id: Date.now() }, catalogOpen: false })
  }

  /** A question of another window. It waits until the service has the one that was just sent, here or by a window. */
  takeQuestion(question: unknown): void {
    if (question === this.newest) return // pressed twice
    this.newest = question
    const { session } = this
    const ask = async (): Promise<void> => {
      await onceSent()
      if (session === this.session) this.askFromElsewhere(question)
      await onceSent()
      if (question === this.newest) this.newest = undefined
    }
    // one that fails doesn't hold up those after it
    this.handedOver = this.handedOver.then(ask).catch(reportError)
  }

  /** Begins a conversation with the question. False: it is none, or an answer is running. */
  askFromElsewhere(question: unknown, ask?: AskThere): boolean {
    // pictures need no words
    if (typeof question !== 'string' || !(question.trim() || ask) || !this.newTask('chat')) return false
    this.state.setState({ incomingQuestion: { id: ++this.questions, text: question, ask } })
    return true
  }

  /** The open conversation takes no more questions: goes on in a new one with the same agent or character. */
  askAnew(question: string, ask?: AskThere): boolean {
    const { isAiMode, personalityId } = useAiCharacterStore.getState()
    const companion: Companion = isAiMode ? { personalityId } : { botId: atoms.get(currentBotId) }
    if (!companion.personalityId && !companion.botId) return this.askFromElsewhere(question, ask)
    if (refuseToLeave()) return false
    const former = openDraft()
    const ended = String(atoms.get(currentChatId))
    void this.openCompanion(companion).then((isOpen) => {
      // a service may hand out a character's ended conversation again
      const isSame = isOpen && String(atoms.get(currentChatId)) === ended
      if (isSame) void popups.message.info('这段对话已经结束，不能继续提问')
      if (isOpen && !isSame) this.state.setState({ incomingQuestion: { id: ++this.questions, text: question, ask } })
      // what was typed there hasn't left it
      else if (!former.text.includes(question)) former.setText(joinTexts(question, former.text))
    })
    return true
  }

  /** Begins a conversation with a text that the user may still change. */
  takePrompt(prompt: string): void {
    if (prompt) void forComposer().then(({ takePrompt }) => takePrompt(this, prompt))
  }

  takeFiles(files: readonly File[], type: UploadType): void {
    if (!this.giveToTask(files)) void forComposer().then(({ takeFiles }) => takeFiles(this, files, type))
  }

  /** Into the personal space, which shows them. */
  keepFiles(files: readonly File[]): void {
    void this.openSurface('space')
    void import('../space/files/uploadToSpace').then(({ uploadToSpace }) => uploadToSpace(files, 'receive'))
  }

  takePictures(files: readonly File[]): void {
    if (!this.giveToTask(files)) void forComposer().then(({ takePictures }) => takePictures(this, files))
  }

  /** In work mode files of every kind go along with the next task, also while one runs. */
  giveToTask(files: readonly File[]): boolean {
    if (atoms.get(deskModeAtom) !== 'work') return false
    this.show('conversation')
    eventBus.emit('work-files', [...files])
    return true
  }

  /** What other windows send waits until the running answer has ended, and what is being written over it. */
  whenIdle(take: () => void): void {
    if (isAnswering()) void popups.message.info('当前回答结束后会自动添加到对话')
    else if (isWriting()) void popups.message.info('提交或关闭正在填写的内容后会自动添加到对话')
    const { session } = this
    const takeLater = (): void =>
      void onceIdle(() => {
        if (session !== this.session) return
        if (isWriting()) setTimeout(takeLater, WRITING_INTERVAL)
        else take()
      })
    takeLater()
  }

  /** The conversation as it is, or a new one where it can't be asked in chat mode. False: an answer is running. */
  showChat(): boolean {
    if (atoms.get(deskModeAtom) !== 'chat' || this.state.getState().readOnlyRecord) return this.newTask('chat')
    this.show('conversation')
    return true
  }

  /** The pointer is down on the conversation: its click will come in a moment. */
  expectOpening({ id }: OpenableConversation): void {
    if (id && String(id) !== String(atoms.get(currentChatId))) loadHistoryAhead(id)
  }

  async openHistory(item: OpenableConversation): Promise<void> {
    if (!item.id) return
    this.expectOpening(item)
    if (!(await mayLeave({ chatId: item.id }))) return
    this.state.setState({ unopened: null })
    try {
      const isOpen = await openConversation(item, () => waitsForUser(item.id))
      if (isOpen) this.state.setState({ recordName: item.botTitle || item.agentName || '' })
    } catch (error) {
      if (!isTold(error)) this.showUnopened(item.id, () => void this.openHistory(item))
    }
  }

  /** Goes on with an agent or an AI character, or begins with it. */
  async openCompanion(companion: CompanionChat): Promise<boolean> {
    if (!(await mayLeave({ chatId: companion.chatId }))) return false
    this.state.setState({ unopened: null })
    try {
      return await openCompanion(companion)
    } catch (error) {
      if (!isTold(error)) this.showUnopened(companion.chatId ?? '', () => void this.openCompanion(companion))
      return false
    }
  }

  /** The list itself says when that fails. */
  async reloadHistory(how?: { changed: boolean }): Promise<void> {
    await refreshConversations(how).catch((error: unknown) => console.warn('The conversations were not loaded', error))
  }

  /** Another account is signed in. The mode stays. */
  resetSession(): void {
    this.session++
    forgetConversations()
    startNewConversation({ newSession: true })
    this.state.setState((state) => ({ ...emptyPages(state), spaceKey: state.spaceKey + 1 }))
    void this.reloadHistory({ changed: true })
  }

  private showUnopened(id: Id, retry: () => void): void {
    this.show('conversation')
    this.state.setState({ unopened: { id, retry } })
  }

  private show(surface: Surface): void {
    cancelOpening()
    this.state.setState(showSurface(surface))
    usePersonalSpace.getState().setIsShowSpace(surface === 'space')
  }
}
