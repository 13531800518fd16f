/** The user's conversations. Every reader of these lists in a page goes this way. */
import type { ChatListItem } from '../../shared/service/conversations'
import { getChatListV2, getMixedChatList } from './conversationsApi'
import { SharedLoad } from '../shell/api/sharedLoad'

const asList = (value: unknown): ChatListItem[] => (Array.isArray(value) ? value : [])

export const generalConversations = new SharedLoad(async () => asList(await getChatListV2()))
/** Conversations with agents and AI characters. */
export const mixedConversations = new SharedLoad(async () => asList(await getMixedChatList()))

interface BothLists {
  /** Both lists, newest first. */
  mixedList: ChatListItem[]
  chatList: ChatListItem[]
  botList: ChatListItem[]
}

const changedAt = ({ updateTime = '' }: ChatListItem): number => Date.parse(updateTime) || 0

/** All conversations of the user; three empty lists when either kind can't be loaded. */
export async function getNormalAndBotMixList(): Promise<BothLists> {
  try {
    const [chatList, botList] = await Promise.all([generalConversations.reload(), mixedConversations.reload()])
    const mixedList = [...chatList, ...botList].toSorted((one, other) => changedAt(other) - changedAt(one))
    return { mixedList, chatList, botList }
  } catch (error) {
    console.error('getNormalAndBotMixList error', error)
    return { mixedList: [], chatList: [], botList: [] }
  }
}
