/*
 * Puts the jotai atoms and the other stores behind the chat page back to their empty values, from
 * outside React.
 */
import { getDefaultStore } from 'jotai'
import { useNormalChatInfoStore } from '../conversationList'
import { chatTypeAtom, chatUploadFilesAtom, chatUploadFilesAtomOne, uploadedNoramalPicFileAtom } from '../uploads'
import { currentBotId, isBotMode } from '../conversationList'
import { useAiCharacterStore } from '../conversationList'
import { usePptTabStore } from '../slides'

/** Forgets what the chat page keeps for one conversation. */
export function resetChatContext(): void {
  // The default store is the one that components read when no jotai Provider stands above them, so
  // writes here reach those components.
  const { set } = getDefaultStore()
  usePptTabStore.getState().setPptActiveTab('')
  set(isBotMode, false)
  set(currentBotId, '')
  useAiCharacterStore.setState({ isAiMode: false, personalityId: '' })
  useNormalChatInfoStore.getState().setNormalChatInfo({})
  set(chatUploadFilesAtom, [])
  set(chatUploadFilesAtomOne, [])
  set(uploadedNoramalPicFileAtom, {})
  set(chatTypeAtom, { initType: null, type: null })
}
