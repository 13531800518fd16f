/** Renames and deletes conversations of the user's lists. The lists in this page follow at once. */
import { getDefaultStore } from 'jotai'
import type { ChatListItem } from '../../shared/service/conversations'
import type { Id } from '../../shared/service/endpoint'
import { isAnswering, judgeAnswering } from './answering'
import { listLoadAtom, mixedConversations, refreshConversations, refreshMixedConversations } from './conversationLists'
import { batchDeleteDialog, deleteChatList, renameChatListV2 } from './conversationsApi'
import { startNewConversation } from './openConversation'
import { currentChatId, dialogListAtom, mixedChatListAtom } from './state'

const { get, set } = getDefaultStore()

type Names = Pick<ChatListItem, 'title' | 'chatListName'>

const setNames = (id: Id, names: (item: ChatListItem) => Names): void =>
  set(dialogListAtom, (list) => list.map((item) => (item.id === id ? { ...item, ...names(item) } : item)))

/** False: the service doesn't know the conversation any more. After a failure it has its old name again. */
export async function renameConversation({ id, title, chatListName }: ChatListItem, name: string): Promise<boolean> {
  setNames(id, () => ({ title: name, chatListName: name }))
  /** Another name may have come meanwhile. */
  const restore = (): void => setNames(id, (now) => (now.title === name ? { title, chatListName } : now))
  try {
    const renamed = await renameChatListV2({ chatListId: id, chatListName: name })
    if (!renamed) restore()
    return Boolean(renamed)
  } catch (error) {
    restore()
    throw error
  }
}

export interface Deletion {
  gone: ChatListItem[]
  failed: ChatListItem[]
  /** Why the first of the failed ones is still there. */
  error?: unknown
}

/** A character forgets the user along with its conversation. */
export const characterDeletion = (agentName = ''): string =>
  `将重置您与${agentName}的所有记忆，并删除聊天记录，下次对话你们将重新认识，确认吗？`

const isWithCompanion = ({ botId, personalityId }: ChatListItem): boolean => Boolean(botId || personalityId)

/** Nothing: refused, with a word to the user, since one of them is being answered. */
export async function deleteConversations(items: readonly ChatListItem[]): Promise<Deletion | undefined> {
  const isOpen = ({ id }: { id: Id }): boolean => String(id) === String(get(currentChatId))
  if (items.some(isOpen) && isAnswering()) {
    judgeAnswering()
    return undefined
  }
  const general = items.filter((item) => !isWithCompanion(item))
  const groups = [...(general.length > 0 ? [general] : []), ...items.filter(isWithCompanion).map((item) => [item])]
  const outcomes = await Promise.allSettled(
    groups.map((group) =>
      group === general ? batchDeleteDialog(group.map(({ id }) => id)) : deleteChatList(group[0]!.id),
    ),
  )
  const isGone = (_group: unknown, index: number): boolean => outcomes[index]?.status === 'fulfilled'
  const gone = groups.filter(isGone).flat()
  const failed = groups.filter((group, index) => !isGone(group, index)).flat()
  forgetDeleted(gone.map(({ id }) => id))
  return { gone, failed, error: outcomes.find((one) => one.status === 'rejected')?.reason }
}

/** They leave the lists, and the page if one of them is open there. */
export function forgetDeleted(ids: readonly Id[]): void {
  const known = new Set(ids.map(String))
  const remains = ({ id }: ChatListItem): boolean => !known.has(String(id))
  set(dialogListAtom, (list) => list.filter(remains))
  set(mixedChatListAtom, (list) => list.filter(remains))
  // what is still on its way may have been read before
  if (get(listLoadAtom).loading) refreshConversations({ changed: true }).catch(() => {})
  if (mixedConversations.isRunning) refreshMixedConversations().catch(() => {})
  if (known.has(String(get(currentChatId)))) startNewConversation({ isBehind: true })
}
