import type { ChatListItem } from '../../../shared/service/conversations'
import { getChatListV2, getMixedChatList } from './conversations'

export interface MixedConversations {
  /** Both lists, newest first. */
  mixedList: ChatListItem[]
  chatList: ChatListItem[]
  botList: ChatListItem[]
}

const changedAt = ({ updateTime = '' }: ChatListItem): number => Date.parse(updateTime) || 0

async function load(): Promise<MixedConversations> {
  const [chatList = [], botList = []] = await Promise.all([getChatListV2(), getMixedChatList()])
  const mixedList = [...chatList, ...botList].toSorted((one, other) => changedAt(other) - changedAt(one))
  return { mixedList, chatList, botList }
}

let newest: Promise<MixedConversations> | undefined

/** All conversations of the user; three empty lists when either kind can't be loaded. */
export async function getNormalAndBotMixList(): Promise<MixedConversations> {
  const own = load()
  newest = own
  try {
    return await own
  } catch (error) {
    // a newer call cancelled this one's requests: its lists are the right ones for both
    if (newest !== own) return newest.catch(() => empty())
    console.error('getNormalAndBotMixList error', error)
    return empty()
  }
}

const empty = (): MixedConversations => ({ mixedList: [], chatList: [], botList: [] })
