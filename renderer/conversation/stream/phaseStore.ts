import { create } from 'zustand'
import type { StreamPhase } from './types'

export type StreamProtocol = 'pending' | 'legacy' | 'new_line'

interface StreamState {
  /** The conversation whose answer streams; empty when none does. */
  chatId: string
  protocol: StreamProtocol
  phase: StreamPhase | 'idle'
}

interface StreamPhaseStore extends StreamState {
  begin: (chatId: number | string, protocol?: StreamProtocol) => void
  confirmProtocol: (protocol: StreamProtocol, chatId: number | string) => void
  setPhase: (phase: StreamPhase, chatId: number | string) => void
  reset: (chatId?: number | string) => void
}

const idle: StreamState = { chatId: '', protocol: 'pending', phase: 'idle' }

/** What the answer stream of the chat page is doing. Reports about another conversation than the stored one are stale. */
export const useChatStreamPhaseStore = create<StreamPhaseStore>()((set, get) => {
  const isStored = (chatId: number | string): boolean => String(chatId) === get().chatId
  return {
    ...idle,
    begin: (chatId, protocol = 'pending') =>
      set({ chatId: String(chatId), protocol, phase: protocol === 'pending' ? 'connecting' : 'streaming' }),
    confirmProtocol: (protocol, chatId) => {
      if (isStored(chatId)) set({ protocol, phase: 'streaming' })
    },
    setPhase: (phase, chatId) => {
      if (isStored(chatId)) set({ phase })
    },
    reset: (chatId) => {
      if (!chatId || isStored(chatId)) set(idle)
    },
  }
})
