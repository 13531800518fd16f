import type { ChatListItem } from '../../shared/service/conversations'
import type { Id } from '../../shared/service/endpoint'
import type { ChatPlaces } from './places'

/** What the desk gives its chat page. */
export interface ChatWindowProps {
  /** What other rooms add to the page. */
  places?: ChatPlaces
  /** The desk holds the page and takes the host's requests for it. */
  workbench: boolean
  /** Asked once in the new conversation. */
  incomingQuestion: { id: number; text: string } | null
  onIncomingConsumed: () => void
  /** Every change empties the page. */
  clearFlag: boolean
  /** The desk's conversation list: `getDialogList` and `onRename` load it again. */
  dialogList: ChatListItem[]
  getDialogList: (action?: string, chatId?: Id) => Promise<ChatListItem[]>
  onRename: () => Promise<ChatListItem[]>
  /** A text for the composer. */
  newPrompt: string
  setParentPrompt: () => void
  promptList: unknown[]
  /** Every change closes the feedback window. */
  closeFeedbackFlag: boolean
  /** Begins with the question, if there is one. False: refused, because an answer is running. */
  createNewDialog: (question?: string) => boolean
  handleBotBtnClick: () => void
  getBotList: (action?: string, chatId?: Id, botId?: Id) => Promise<ChatListItem[] | undefined>
  botDialogList: ChatListItem[]
  getPersonalityList: () => Promise<ChatListItem[] | undefined>
  getNewChatList: () => Promise<void>
  mixedChatList: ChatListItem[]
  /** Pictures for the next question; the page writes into it. */
  uploadedFile: Record<string, unknown>
  openAiMarket: () => void
  setPcBackground: (color: string) => void
  backgroundColor: string
}
