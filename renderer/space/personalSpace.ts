import { create } from 'zustand'
import { onConversationChange } from '../conversationList'

interface PersonalSpaceStore {
  /** The desk shows the personal space in place of the conversation. */
  isShowSpace: boolean
  setIsShowSpace: (isShowSpace: boolean) => void
}

export const usePersonalSpace = create<PersonalSpaceStore>()((set) => ({
  isShowSpace: false,
  setIsShowSpace: (isShowSpace) => set({ isShowSpace }),
}))

onConversationChange(() => usePersonalSpace.getState().setIsShowSpace(false))
