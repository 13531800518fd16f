/**
 * Which conversation is open. Everybody opens and begins conversations here, and whoever keeps something for the open one
 * clears itself when another takes its place.
 */
import { atom, getDefaultStore, type SetStateAction, type WritableAtom } from 'jotai'
import type { UploadFileRecord } from '../../shared/files'
import type { Id } from '../../shared/service/endpoint'
import { useAiCharacterStore, useNormalChatInfoStore } from './agents'
import { isSending, onceSent, refuseToLeave } from './answering'
import { type Companion, createConversation } from './createConversation'
import { getDeepReportRecover, queryQuickPromptInfo } from './conversationsApi'
import { type Capability, type DeskMode, openingOf, type OpenableConversation } from './conversationRules'
import { taskConversations } from './markedConversations'
import {
  currentBotId,
  currentChatId,
  deskModeAtom,
  isBotMode,
  isCreateNewDialogAtom,
  type Opening,
  openingAtom,
} from './state'

const { get, set } = getDefaultStore()

export interface ConversationChange {
  /** Empty: a new conversation, which the service doesn't know yet. */
  chatId: Id
  /** The desk goes on in it; without one the mode stays. */
  mode?: DeskMode
  /** What its questions go on with, unless something waits in its composer. */
  capability?: Capability
  /** It belongs to a retired feature. */
  readOnly?: boolean
  /** Another account has signed in. */
  newSession?: boolean
  /** The user is looking at something else, and stays there. */
  isBehind?: boolean
  /** Handed over to its first question. */
  files?: readonly UploadFileRecord[]
}

interface Choice extends ConversationChange {
  kind?: 'general' | 'agent' | 'character'
  botId?: Id
  personalityId?: Id
}

const listeners = new Set<(change: ConversationChange) => void>()
let turn = 0
let latest: ConversationChange | undefined

/**
 * Calls back whenever another conversation was opened or a new one begun, and when the open one is opened anew. Not when a
 * new one merely gets its id (`adoptConversation`): what stands in the page belongs to it.
 */
export function onConversationChange(callback: (change: ConversationChange) => void): () => void {
  listeners.add(callback)
  return () => void listeners.delete(callback)
}

/** The same for what may load later than the first conversation opens: it is told of the latest change at once. */
export function followConversation(callback: (change: ConversationChange) => void): () => void {
  if (latest) callback(latest)
  return onConversationChange(callback)
}

/**
 * To be called before something is awaited: what it answers tells afterwards whether the user has stayed in this
 * conversation. A new one that got its id meanwhile is still the same.
 */
export function stayHere(): () => boolean {
  const here = latest
  return () => here === latest
}

export interface ConversationAtom<T> extends WritableAtom<T, [SetStateAction<T>], void> {
  /**
   * For whoever comes late: changes the value of that conversation, whichever is open.
   * @param chatId as it is by now, for a new conversation gets one on the way
   */
  setIn: (chatId: Id, update: SetStateAction<T>) => void
}

/**
 * An atom that belongs to the open conversation: each begins with the initial value. What is told of another one is
 * dropped, for that begins anew when it opens.
 */
export function conversationAtom<T>(initial: T): ConversationAtom<T> {
  const value = atom(initial)
  onConversationChange(() => set(value, initial))
  return Object.assign(value, {
    setIn: (chatId: Id, update: SetStateAction<T>) => {
      if (String(chatId) === String(get(currentChatId))) set(value, update)
    },
  })
}

/** Chooses without asking the service. */
function choose({ kind = 'general', botId = '', personalityId = '', ...change }: Choice): void {
  turn++
  set(openingAtom, null)
  set(isBotMode, kind === 'agent')
  set(currentBotId, botId)
  useAiCharacterStore.setState({
    isAiMode: kind === 'character',
    personalityId,
    isHotEnter: { item: {}, flag: false },
  })
  useNormalChatInfoStore.getState().setNormalChatInfo({})
  if (change.mode) set(deskModeAtom, change.mode)
  // whatever was adopted before, this one has a history to be loaded
  set(isCreateNewDialogAtom, false)
  set(currentChatId, change.chatId)
  latest = change
  for (const listener of listeners) listener(change)
}

/**
 * Whether the user may go elsewhere. Right after a question was sent, this waits until the service has it: from then on
 * most answers can be left. False: an answer would be lost, which the user is told, or the user has chosen something else
 * meanwhile.
 * @param opening the conversation to be opened, which the desk announces at once
 */
export async function mayLeave(opening: Opening | null = null): Promise<boolean> {
  if (!isSending()) return !refuseToLeave()
  const own = ++turn
  set(openingAtom, opening)
  await onceSent()
  if (own !== turn) return false
  const isRefused = refuseToLeave()
  if (isRefused) set(openingAtom, null)
  return !isRefused
}

/**
 * Opens a conversation the way it was begun. Whether an answer would be lost is to be asked before (`mayLeave`).
 * False: the user went elsewhere meanwhile. Rejects when the service doesn't say how it was begun.
 * @param waitsForUser whether its newest answer is a question, of one that would open for reading only
 */
export async function openConversation(
  item: OpenableConversation,
  waitsForUser = async (): Promise<boolean> => false,
): Promise<boolean> {
  const own = ++turn
  set(openingAtom, { chatId: item.id })
  try {
    const opening = openingOf(item, await queryQuickPromptInfo(item.id))
    if (opening.mode === 'work') taskConversations.mark(item.id)
    const isGoingOn = opening.readOnly && mayReport(item) && ((await isBeingReported(item)) || (await waitsForUser()))
    if (own !== turn) return false
    const live: Partial<Choice> = { readOnly: false, ...(item.botId && { botId: item.botId, kind: 'agent' }) }
    choose({ chatId: item.id, ...opening, ...(isGoingOn && live) })
    return true
  } catch (error) {
    if (own !== turn) return false
    set(openingAtom, null)
    throw error
  }
}

const REPORTS = 3

const mayReport = ({ botId, specialType }: OpenableConversation): boolean => Boolean(botId) || specialType === REPORTS

/** A report that is still being written is shown to its end. */
async function isBeingReported({ id }: OpenableConversation): Promise<boolean> {
  try {
    return ((await getDeepReportRecover()) ?? []).some(({ chatId }) => String(chatId) === String(id))
  } catch (error) {
    console.warn('Whether a report is being written is not known', error)
    return false
  }
}

export interface CompanionChat extends Companion {
  /** Without one a conversation is created. */
  chatId?: Id
  /** Go along with the first question. */
  files?: readonly UploadFileRecord[]
}

/** Goes on with an agent or an AI character. False: the user went elsewhere meanwhile. */
export async function openCompanion({ chatId, files, ...companion }: CompanionChat): Promise<boolean> {
  const own = ++turn
  const isWanted = (): boolean => own === turn
  set(openingAtom, { chatId })
  try {
    const { id, botId, personalityId } = chatId
      ? { ...companion, id: chatId }
      : await createConversation(companion, isWanted)
    if (!isWanted()) return false
    choose({ chatId: id, botId, personalityId, kind: personalityId ? 'character' : 'agent', mode: 'chat', files })
    return true
  } catch (error) {
    if (!isWanted()) return false
    set(openingAtom, null)
    throw error
  }
}

/** The user looks at something else: a conversation that is still being opened isn't wanted any more. */
export function cancelOpening(): void {
  turn++
  set(openingAtom, null)
}

/** An empty page. The conversation itself is created with its first question. */
export function startNewConversation(how?: Pick<ConversationChange, 'mode' | 'newSession' | 'isBehind'>): void {
  choose({ chatId: '', ...how })
}

const adoptions = new Set<(chatId: Id) => void>()

/** Calls back when the new chat that is open gets its id, before anybody else knows it. */
export function onAdoption(callback: (chatId: Id) => void): () => void {
  adoptions.add(callback)
  return () => void adoptions.delete(callback)
}

/** The new conversation that is open exists now. */
export function adoptConversation(chatId: Id): void {
  // what waits in the next new chat stays there when a task begins
  if (!taskConversations.has(chatId)) for (const listener of adoptions) listener(chatId)
  set(isCreateNewDialogAtom, true)
  set(currentChatId, chatId)
}
