import { getDefaultStore } from 'jotai'
import type { ChatListItem } from '../../shared/service/conversations'
import type { Id } from '../../shared/service/endpoint'
import { RequestCancelled } from '../shell/api'
import {
  batchDeleteDialog,
  createAiFriendByKey,
  createChatList,
  createPersonalityChat,
  deleteChatList,
} from './conversationsApi'
import { dialogListAtom } from './state'

/** Whom the conversation is with; nobody: a general one. */
export interface Companion {
  botId?: Id
  /** An AI character. */
  personalityId?: Id
  /** A character of the market. */
  marketId?: Id
  /** A character that somebody has shared. */
  shareKey?: string
}

interface Created extends Pick<Companion, 'botId' | 'personalityId'> {
  id: number
}

const findListed = (chatId: Id): ChatListItem | undefined =>
  getDefaultStore()
    .get(dialogListAtom)
    .find(({ id }) => String(id) === String(chatId))

let spare: ChatListItem | undefined

/** The open conversation is left without a question: the next new one is this one again. */
export const keepSpare = (chatId: Id): void => void (spare = findListed(chatId))

/** Unless something has happened to it meanwhile, as in another tab. */
function takeSpare(): ChatListItem | undefined {
  const [left, now] = [spare, spare && findListed(spare.id)]
  spare = undefined
  return left?.updateTime === now?.updateTime && left?.name === now?.name && !now?.specialType ? now : undefined
}

/**
 * A new conversation at the service, which isn't open yet. Rejects, with nothing to tell, when it isn't wanted any more by
 * the time it exists; then it is gone again.
 */
export async function createConversation(companion: Companion = {}, isWanted = (): boolean => true): Promise<Created> {
  const { botId, personalityId = null, marketId = null, shareKey } = companion
  // with a character there is one conversation, which may be an old one
  if (shareKey) return (await createAiFriendByKey(shareKey))!
  if (personalityId || marketId) return (await createPersonalityChat({ personalityId, marketId }))!
  const created = (!botId && takeSpare()) || (await createChatList({ botId }))!
  if (isWanted()) return { id: created.id, botId: created.botId ?? botId }
  const removal = botId ? deleteChatList(created.id) : batchDeleteDialog([created.id])
  removal.catch((error: unknown) => console.warn('An unused conversation stays', error))
  throw new RequestCancelled('Nobody waits for the conversation any more')
}
