import { create } from 'zustand'

interface NormalChatInfoStore {
  /** The general conversation that led to the open agent conversation. */
  normalChatInfo: Record<string, unknown>
  setNormalChatInfo: (normalChatInfo: Record<string, unknown>) => void
}

export const useNormalChatInfoStore = create<NormalChatInfoStore>()((set) => ({
  normalChatInfo: {},
  setNormalChatInfo: (normalChatInfo) => set({ normalChatInfo }),
}))
