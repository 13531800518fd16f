import type { CHAT_TYPE } from '../../shared/files'
import { keptAtom } from '../conversationList'

/** The kind of file conversation: the one it began with, and the current one. */
export const chatTypeAtom = keptAtom<{ initType: CHAT_TYPE | null; type: CHAT_TYPE | null }>({
  initType: null,
  type: null,
})
