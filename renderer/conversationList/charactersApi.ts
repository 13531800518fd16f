import { characters } from '../../shared/service/characters'
import type { Id } from '../../shared/service/endpoint'
import { call } from '../shell/api/call'

export const createPersonalityChat = (body: { personalityId: Id; marketId: Id | null }) =>
  call(characters.add, { body })

/** @param key from a link that another user shared */
export const createAiFriendByKey = (key: string) => call(characters.addShared, { body: { key } })
