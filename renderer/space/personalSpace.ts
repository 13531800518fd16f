import { create } from 'zustand'

interface PersonalSpaceStore {
  /** The desk shows the personal space in place of the conversation. */
  isShowSpace: boolean
  setIsShowSpace: (isShowSpace: boolean) => void
}

export const usePersonalSpace = create<PersonalSpaceStore>()((set) => ({
  isShowSpace: false,
  setIsShowSpace: (isShowSpace) => set({ isShowSpace }),
}))
