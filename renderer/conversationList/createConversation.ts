import type { Id } from '../../shared/service/endpoint'
import { RequestCancelled } from '../shell/api'
import {
  batchDeleteDialog,
  createAiFriendByKey,
  createChatList,
  createPersonalityChat,
  deleteChatList,
} from './conversationsApi'
import { takeSpare } from './spareConversation'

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
