import type { ChatListItem } from '../../shared/service/conversations'
import { getChatListV2, getMixedChatList } from '../shell/api'
import { SharedLoad } from './sharedLoad'

const asList = (value: unknown): ChatListItem[] => (Array.isArray(value) ? value : [])

/** Every reader of these lists in a page goes this way. */
export const generalConversations = new SharedLoad(async () => asList(await getChatListV2()))
/** Conversations with agents and AI characters. */
export const mixedConversations = new SharedLoad(async () => asList(await getMixedChatList()))
