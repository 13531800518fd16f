import { getDefaultStore } from 'jotai'
import { useNormalChatInfoStore } from '../space/normalChatInfo'
import {
  chatTypeAtom,
  chatUploadFilesAtom,
  chatUploadFilesAtomOne,
  currentBotId,
  isBotMode,
  uploadedNoramalPicFileAtom,
} from '../shell/atoms'
import { useAiCharacterStore, usePptTabStore } from '../shell/stores'

/** Forgets what the chat page keeps for one conversation. */
export function resetChatContext(): void {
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
