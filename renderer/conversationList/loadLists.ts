/** Loads the user's conversation lists into the shared state and selects a conversation where the caller asks for it. */
import { getDefaultStore } from 'jotai'
import type { ChatListItem } from '../../shared/service/conversations'
import type { Id } from '../../shared/service/endpoint'
import { tellFailure } from '../shell/tellFailure'
import { getQueryString, resetBySearch } from '../shell/utilities'
import { createAiFriendByKey, createPersonalityChat } from './conversationsApi'
import { mixedConversations, refreshConversations } from './conversationLists'
import { choose } from './openConversation'
import { mixedChatListAtom } from './state'

const { set } = getDefaultStore()

/** After these the selection stays as it is. */
const keepsSelection = new Set(['rename', 'init', 'forbid', 'topping', 'delete'])

/** @param action why the list is loaded again; without one the newest conversation is selected */
export async function getDialogList(action?: string, chatId?: Id): Promise<ChatListItem[]> {
  const list = await refreshConversations({ changed: true })
  const newest = list[0]
  if (!newest || (action && keepsSelection.has(action))) return list
  if (action !== 'jump') choose({ chatId: newest.id })
  else if (chatId) {
    choose({ chatId: Number(chatId) })
    resetBySearch('chatId')
  }
  return list
}

export async function getNewChatList(): Promise<void> {
  set(mixedChatListAtom, await mixedConversations.reload())
}

/** @param known the list, when the caller has just loaded it */
export async function getBotList(
  action?: string,
  chatId?: Id,
  botId?: Id,
  callback?: () => void,
  known?: ChatListItem[],
): Promise<ChatListItem[] | undefined> {
  try {
    const list = known ?? (await mixedConversations.reload())
    set(mixedChatListAtom, list)
    if (action === 'create') {
      if (list[0]) choose({ chatId: list[0].id, kind: 'agent' })
    } else if (action === 'jump') {
      choose({ chatId: '', kind: 'agent' })
      // by then the list of agents is drawn
      setTimeout(() => document.getElementById(`list-item-${chatId}`)?.click(), 500)
    } else {
      if (chatId && botId) choose({ chatId, botId, kind: 'agent' })
      callback?.()
    }
    return list
  } catch (error) {
    console.error('getBotList error', error)
    return undefined
  }
}

/** Without a conversation, a character named by its id or by the key of a shared link gets one. */
export async function getPersonalityList(
  chatId?: Id,
  personalityId?: Id,
  known?: ChatListItem[],
): Promise<ChatListItem[] | undefined> {
  try {
    const list = known ?? (await mixedConversations.reload())
    set(mixedChatListAtom, list)
    const shareKey = getQueryString('shareKey')
    if (shareKey || (personalityId && !chatId)) void startCharacterChat(shareKey, personalityId)
    if (chatId && personalityId) choose({ chatId: Number(chatId), personalityId, kind: 'character' })
    return list
  } catch (error) {
    console.error('getPersonalityList error', error)
    return undefined
  }
}

async function startCharacterChat(shareKey: string | null, personalityId: Id = ''): Promise<void> {
  try {
    const created = await (shareKey
      ? createAiFriendByKey(shareKey)
      : createPersonalityChat({ personalityId, marketId: null }))
    if (!created) return
    // the list is loaded again and must not find the same wish there
    resetBySearch(shareKey ? 'shareKey' : 'personalityId')
    await getPersonalityList(created.id, created.personalityId)
  } catch (error) {
    tellFailure(error, '创建失败')
  }
}

/** The group that the user was in is gone. */
export async function onDismissGroup(): Promise<void> {
  await getNewChatList()
  choose({ chatId: '' })
}
