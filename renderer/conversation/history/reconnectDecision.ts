import type { ChatListItem } from '../../../shared/service/conversations'
import type { Id } from '../../../shared/service/endpoint'
import type { DialogTreeItem } from '../records'
import type { StreamPhase } from '../stream/types'

/** What is known of a conversation: its entry in a list, with the history of its answers. */
export type ConversationDetail = Partial<ChatListItem> & Pick<Partial<DialogTreeItem>, 'newHistory'>

/** `detail` is the tree whose answer runs, else the first one; it may have an id of its own. */
export function findChatHistoryDetail(
  chatId: Id,
  dialogList: ChatListItem[],
  mixedChatList: ChatListItem[],
  detail?: ConversationDetail,
): ConversationDetail | undefined {
  const isMeant = ({ id }: { id?: Id }) => String(id) === String(chatId)
  const entry: ConversationDetail | undefined = dialogList.find(isMeant) ?? mixedChatList.find(isMeant)
  if (!entry || !detail) return entry ?? detail
  if (detail.id !== undefined && !isMeant(detail)) return entry
  return { ...detail, ...entry, newHistory: detail.newHistory ?? entry.newHistory }
}

const live: ReadonlySet<string> = new Set(['connecting', 'reconnecting', 'streaming', 'cancelling'])

/** Whether to return to an answer after its conversation was loaded: only to one that runs and isn't shown already. */
export function isReconnectAllowed({
  chatId,
  conversation,
  runtimeChatId,
  phase,
}: {
  chatId: Id
  conversation?: ConversationDetail
  /** Conversation and phase of the stream store. */
  runtimeChatId: Id
  phase: StreamPhase | 'idle'
}): boolean {
  const isShown = String(runtimeChatId) === String(chatId) && live.has(phase)
  return conversation?.newHistory?.chatting === true && !isShown
}
