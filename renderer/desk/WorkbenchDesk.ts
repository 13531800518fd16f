import { getDefaultStore } from 'jotai'
import { createStore } from 'zustand/vanilla'
import type { ChatListItem } from '../../shared/service/conversations'
import { loadHistoryAhead } from '../conversation'
import { usePersonalSpace } from '../space'
import type { Capability, CatalogOptions } from '../work'
import { resetTaskAssistantRuntime } from '../work'
import { generalConversations, queryQuickPromptInfo } from '../conversationList'
import { isCancelled } from '../shell/api'
import { buttonsInfo } from '../conversation'
import { currentChatId, dialogListAtom } from '../conversationList'
import { newPromptAtom } from '../chat'
import { personalUploadFilesAtom } from '../uploads'
import { trackDesktopEvent } from '../shell/statistics'
import { refuseWhileAnswering } from './answerGuard'
import {
  CHAT_BUTTONS,
  modeOf,
  openingOf,
  WORK_BUTTONS,
  type DeskMode,
  type OpenableConversation,
} from './conversationRules'
import { initialDesk, newConversation, newSession, showSurface, surfaceOf, type DeskState } from './deskState'
import { resetChatContext } from './resetChatContext'
import type { Surface } from './titlebarLayout'

const LIST_ERROR = '历史列表加载失败，请重试'
const OPENING_ERROR = '历史记录加载失败，请重试'

const atoms = getDefaultStore()

/** What the user, other windows and the pages on the desk can do with it. One lives as long as the desk's page. */
export class WorkbenchDesk {
  readonly state = createStore<DeskState>()(() => initialDesk)

  /** Raised by every switch and every list load: results of an older one are dropped. */
  private navigation = 0
  private listLoad = 0
  private session = 0

  /** Opens in work mode on a new conversation. */
  start(): void {
    atoms.set(buttonsInfo, WORK_BUTTONS)
    this.state.setState({ ready: true })
    void this.reloadHistory()
  }

  /** What is still on its way for this desk comes too late. */
  end(): void {
    this.navigation++
    this.listLoad++
    this.session++
  }

  get surface(): Surface {
    return surfaceOf(this.state.getState(), usePersonalSpace.getState().isShowSpace)
  }

  /** False: refused, because an answer is running. */
  newTask(mode: DeskMode = 'work'): boolean {
    if (refuseWhileAnswering()) return false
    void trackDesktopEvent('chat_top_popup_new')
    this.navigation++
    this.state.setState(newConversation)
    usePersonalSpace.getState().setIsShowSpace(false)
    resetTaskAssistantRuntime()
    resetChatContext()
    atoms.set(currentChatId, '')
    atoms.set(newPromptAtom, '')
    atoms.set(buttonsInfo, mode === 'work' ? WORK_BUTTONS : CHAT_BUTTONS)
    return true
  }

  /** The way back to the conversation; a click on the mode of an untouched new one changes nothing. */
  selectMode(mode: DeskMode): void {
    const isUntouched = !atoms.get(currentChatId) && !this.state.getState().readOnlyRecord
    const isCurrent = mode === modeOf(atoms.get(buttonsInfo))
    if (isCurrent && (this.surface !== 'conversation' || isUntouched)) this.show('conversation')
    else this.newTask(mode)
  }

  toggleSidebar(): void {
    this.state.setState(({ sidebarCollapsed }) => ({ sidebarCollapsed: !sidebarCollapsed }))
  }

  openSurface(surface: Surface): void {
    if (!refuseWhileAnswering()) this.show(surface)
  }

  toggleAllHistory(): void {
    this.openSurface(this.state.getState().allHistoryOpen ? 'conversation' : 'history')
  }

  openCatalog(catalogOptions: CatalogOptions): void {
    this.state.setState({ catalogOptions })
    this.show('catalog')
  }

  closeCatalog(): void {
    this.state.setState({ catalogOpen: false })
  }

  takeCapability(capability: Capability): void {
    if (modeOf(atoms.get(buttonsInfo)) === 'chat' && !this.newTask('work')) return
    this.state.setState({ incomingCapability: { ...capability, id: Date.now() }, catalogOpen: false })
  }

  /** Begins a conversation with the question. False: it is none, or an answer is running. */
  askFromElsewhere(question: unknown): boolean {
    if (typeof question !== 'string' || !question.trim() || !this.newTask('chat')) return false
    this.state.setState({ incomingQuestion: { id: this.navigation, text: question } })
    return true
  }

  /** Begins a conversation with a text that the user may still change. */
  takePrompt(prompt: string): void {
    if (prompt && this.newTask('chat')) atoms.set(newPromptAtom, prompt)
  }

  /** The pointer is down on the conversation: its click will come in a moment. */
  expectOpening({ id }: OpenableConversation): void {
    if (id && String(id) !== String(atoms.get(currentChatId))) loadHistoryAhead(id)
  }

  async openHistory(item: OpenableConversation): Promise<void> {
    if (!item.id || refuseWhileAnswering()) return
    const turn = ++this.navigation
    this.state.setState({ incomingQuestion: null, historyOpening: true, errorText: '' })
    this.expectOpening(item)
    try {
      const { buttonsInfo: capability, readOnly } = openingOf(item, await queryQuickPromptInfo(item.id))
      if (turn !== this.navigation) return
      usePersonalSpace.getState().setIsShowSpace(false)
      resetChatContext()
      this.state.setState({
        ...showSurface('conversation'),
        incomingCapability: null,
        readOnlyRecord: readOnly,
        uploadedFile: {},
      })
      atoms.set(buttonsInfo, capability)
      atoms.set(currentChatId, item.id)
    } catch {
      if (turn === this.navigation) this.state.setState({ historyOpening: false, errorText: OPENING_ERROR })
    }
  }

  /** @param changed the caller knows of a change: a load begun before it won't do */
  async refreshHistoryList({ changed = false } = {}): Promise<ChatListItem[]> {
    const turn = ++this.listLoad
    this.state.setState({ historyLoading: true })
    try {
      const list = await (changed ? generalConversations.reload() : generalConversations.read())
      if (turn === this.listLoad) {
        atoms.set(dialogListAtom, list)
        this.state.setState({ historyFailed: false })
      }
      return list
    } catch (error) {
      if (turn === this.listLoad && !isCancelled(error)) this.state.setState({ historyFailed: true })
      throw error
    } finally {
      if (turn === this.listLoad) this.state.setState({ historyLoading: false })
    }
  }

  /** Loads the list and says on the desk when that fails. */
  async reloadHistory(how?: { changed: boolean }): Promise<void> {
    const session = this.session
    try {
      await this.refreshHistoryList(how)
      this.state.setState(({ errorText }) => ({ errorText: errorText === LIST_ERROR ? '' : errorText }))
    } catch (error) {
      if (session === this.session && !isCancelled(error)) this.state.setState({ errorText: LIST_ERROR })
    }
  }

  /** The way out of an error banner. */
  async retryHistory(): Promise<void> {
    await this.reloadHistory()
    this.state.setState(({ errorText }) => ({ errorText: errorText === LIST_ERROR ? LIST_ERROR : '' }))
  }

  /** Another account is signed in. The mode stays. */
  resetSession(): void {
    this.end()
    this.state.setState(newSession)
    usePersonalSpace.getState().setIsShowSpace(false)
    resetChatContext()
    atoms.set(currentChatId, '')
    atoms.set(newPromptAtom, '')
    atoms.set(dialogListAtom, [])
    atoms.set(personalUploadFilesAtom, [])
    void this.reloadHistory({ changed: true })
  }

  private show(surface: Surface): void {
    this.navigation++
    this.state.setState(showSurface(surface))
    usePersonalSpace.getState().setIsShowSpace(surface === 'space')
  }
}
