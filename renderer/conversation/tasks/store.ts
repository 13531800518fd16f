/*
 * Keeps the messages and produced files of task conversations in memory, in two maps by
 * conversation id, along with which conversation is open and whether it is answering. Writes to a
 * conversation go mostly through touch, which moves its id to the end of the use order and drops
 * what exceeds the limit from both maps. Actions that take no conversation id write to the open
 * one and change nothing when none is open. Lists are replaced, not altered in place, so
 * subscribers can compare references. The functions at the end find the message that an incoming
 * event belongs to.
 */
import { create } from 'zustand'
import type { TaskArtifact, TaskHelperMessage } from './types'

/** Conversations whose messages and files are kept. */
export const TASK_CHAT_LIMIT = 12

interface Conversations {
  messagesByChatId: Record<string, TaskHelperMessage[]>
  artifactsByChatId: Record<string, TaskArtifact[]>
  /** Least recently used first. */
  chatAccessOrder: string[]
}

interface TaskHelperStore extends Conversations {
  currentChatId: string | null
  /** A task runs in the current conversation. */
  isAnswering: boolean
  setChatId: (chatId: string | null) => void
  getMessages: () => TaskHelperMessage[]
  getArtifacts: () => TaskArtifact[]
  appendMessage: (message: TaskHelperMessage) => void
  appendMessageInChat: (chatId: string, message: TaskHelperMessage) => void
  setMessages: (
    chatId: string,
    messages: TaskHelperMessage[],
    options?: { keepAnswering?: boolean; isAnswering?: boolean },
  ) => void
  setArtifacts: (chatId: string, artifacts?: TaskArtifact[]) => void
  updateMessage: (messageId: string, patch: Partial<TaskHelperMessage>) => void
  updateMessageInChat: (chatId: string, messageId: string, patch: Partial<TaskHelperMessage>) => void
  setIsAnswering: (isAnswering: boolean) => void
  clearCurrentChat: () => void
  clearAll: () => void
}

// the same lists at every read, so that nobody redraws for an empty conversation
const noMessages: TaskHelperMessage[] = []
const noArtifacts: TaskArtifact[] = []

/** Marks the conversation as used; the least recently used beyond the limit is forgotten, never the protected one. */
function touch(state: Conversations, chatId: string | null, isProtected = chatId): Conversations {
  // Filtering before appending keeps an id in the order once, however often it is used. Without an
  // id, as when the conversation is closed, the order stays as it is.
  let chatAccessOrder = chatId
    ? [...state.chatAccessOrder.filter((id) => id !== chatId), chatId]
    : state.chatAccessOrder
  // Copies, because the deletes below would otherwise alter the state that subscribers still hold.
  const [messagesByChatId, artifactsByChatId] = [{ ...state.messagesByChatId }, { ...state.artifactsByChatId }]
  // With c1 to c12 kept, c1 open and a message arriving for c13, the order has 13 ids. c1 is
  // protected and goes to the end, then c2 is dropped, which leaves c3 to c13 and c1.
  while (chatAccessOrder.length > TASK_CHAT_LIMIT) {
    const [oldest = '', ...others] = chatAccessOrder
    chatAccessOrder = oldest === isProtected ? [...others, oldest] : others
    // Nothing was removed in this round, so the length is checked again; the next id in line is
    // another one, and the loop ends.
    if (oldest === isProtected) continue
    delete messagesByChatId[oldest]
    delete artifactsByChatId[oldest]
  }
  return { messagesByChatId, artifactsByChatId, chatAccessOrder }
}

/**
 * Does not count as use by itself, so callers pass the result through touch. That also reduces the
 * spread state to the three fields of Conversations.
 */
const withMessages = (state: Conversations, chatId: string, messages: TaskHelperMessage[]): Conversations => ({
  ...state,
  messagesByChatId: { ...state.messagesByChatId, [chatId]: messages },
})

/** The task conversations that the user has opened in this page. */
export const useTaskHelperStore = create<TaskHelperStore>()((set, get) => ({
  currentChatId: null,
  messagesByChatId: {},
  artifactsByChatId: {},
  chatAccessOrder: [],
  isAnswering: false,

  setChatId: (currentChatId) => set((state) => ({ ...touch(state, currentChatId), currentChatId })),
  getMessages: () => get().messagesByChatId[get().currentChatId ?? ''] ?? noMessages,
  getArtifacts: () => get().artifactsByChatId[get().currentChatId ?? ''] ?? noArtifacts,
  appendMessage: (message) => {
    const { currentChatId, appendMessageInChat } = get()
    if (currentChatId) appendMessageInChat(currentChatId, message)
  },
  // Also serves conversations in the background: the id written to becomes the newest, while the
  // open one is what touch protects. A currentChatId of null protects nothing, since the default
  // parameter only replaces undefined.
  appendMessageInChat: (chatId, message) =>
    set((state) => {
      const messages = [...(state.messagesByChatId[chatId] ?? []), message]
      return touch(withMessages(state, chatId, messages), chatId, state.currentChatId)
    }),
  // Opens the conversation as well. Unless told otherwise it ends the answering state;
  // keepAnswering wins over isAnswering.
  setMessages: (chatId, messages, { keepAnswering = false, isAnswering = false } = {}) =>
    set((state) => ({
      ...touch(withMessages(state, chatId, messages), chatId),
      currentChatId: chatId,
      isAnswering: keepAnswering ? state.isAnswering : isAnswering,
    })),
  setArtifacts: (chatId, artifacts = []) =>
    set((state) => touch({ ...state, artifactsByChatId: { ...state.artifactsByChatId, [chatId]: artifacts } }, chatId)),
  updateMessage: (messageId, patch) => {
    const { currentChatId, updateMessageInChat } = get()
    if (currentChatId) updateMessageInChat(currentChatId, messageId, patch)
  },
  updateMessageInChat: (chatId, messageId, patch) =>
    set((state) => {
      const messages = state.messagesByChatId[chatId]
      // A conversation that is not held is not created by a patch, and returning the same state
      // notifies nobody.
      if (!messages) return state
      const changed = messages.map((message) => (message.id === messageId ? { ...message, ...patch } : message))
      return touch(withMessages(state, chatId, changed), chatId, state.currentChatId)
    }),
  setIsAnswering: (isAnswering) => set({ isAnswering }),
  // Leaves empty lists instead of deleting the entries, so the conversation stays known and counts
  // as just used.
  clearCurrentChat: () =>
    set((state) => {
      const chatId = state.currentChatId
      if (!chatId) return state
      return {
        messagesByChatId: { ...state.messagesByChatId, [chatId]: [] },
        artifactsByChatId: { ...state.artifactsByChatId, [chatId]: [] },
        chatAccessOrder: [...state.chatAccessOrder.filter((id) => id !== chatId), chatId],
      }
    }),
  clearAll: () => set({ messagesByChatId: {}, artifactsByChatId: {}, chatAccessOrder: [], isAnswering: false }),
}))

/** The service's id of the message that a drawn message, or a part of one, stands for. */
export function getSourceMessageId({ id, metadata = {} }: Pick<TaskHelperMessage, 'id' | 'metadata'>): string {
  // An empty id falls through to the next candidate. Both "th_assistant_42_process_result" and
  // "th_assistant_42-reasoning" become "42".
  const source = metadata.reconnectSourceMessageId || metadata.sourceMessageId || id
  return String(source)
    .replace(/^th_assistant_/, '')
    .replace(/_process_(?:reasoning|result)$/, '')
    .replace(/-reasoning$/, '')
}

interface TurnAssistant {
  target: TaskHelperMessage | undefined
  /** The turn was loaded, at least in part. */
  hasHydratedAssistant: boolean
}

/** The assistant's message of the current turn that an event continues. */
export function findTurnAssistant(
  messages: readonly TaskHelperMessage[],
  serverMessageId: string,
  localId?: string,
): TurnAssistant {
  // Without a user message findLastIndex gives -1, so the slice starts at 0 and the whole list is
  // the turn.
  const turn = messages.slice(messages.findLastIndex(({ role }) => role === 'user') + 1)
  // The first assistant message in list order that matches either id becomes the target; an empty
  // id matches nothing.
  const assistants = turn.filter(({ role }) => role === 'assistant')
  return {
    target: assistants.find(
      (message) =>
        (localId && message.id === localId) || (serverMessageId && getSourceMessageId(message) === serverMessageId),
    ),
    hasHydratedAssistant: assistants.some(({ metadata }) => metadata?.historyHydrated),
  }
}
