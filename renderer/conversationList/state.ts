import { atom } from 'jotai'
import type { ChatListItem } from '../../shared/service/conversations'
import type { Id } from '../../shared/service/endpoint'
import type { DeskMode } from './conversationRules'

/** Whether the desk works on tasks or talks. */
export const deskModeAtom = atom<DeskMode>('chat')
/** Empty: a new conversation. */
export const currentChatId = atom<Id>('')
/** A conversation that was chosen and hasn't opened yet. */
export interface Opening {
  /** Empty: a new one. Absent: one that is being created with an agent or a character. */
  chatId?: Id
  /** Of a new one. */
  mode?: DeskMode
}
export const openingAtom = atom<Opening | null>(null)
export const openingChatId = atom((get) => get(openingAtom)?.chatId ?? '')
/** Empty outside agent conversations. */
export const currentBotId = atom<Id>('')
export const isBotMode = atom(false)
/** The agent's web mode, sent with every question as a header. */
export const isBotWeb = atom(false)
/** The page itself has just created the open conversation. */
export const isCreateNewDialogAtom = atom(false)
/** General conversations. */
export const dialogListAtom = atom<ChatListItem[]>([])
/** Conversations with agents and AI characters. */
export const mixedChatListAtom = atom<ChatListItem[]>([])
export const specialChatIdsAtom = atom<{ id: Id; enable: number }[]>([])

export const answerComplete = atom(true)
/** A question is on its way, its answer hasn't begun. */
export const answerLoad = atom(false)
