import { create } from 'zustand'
import { onConversationChange, reportAnswer } from '../conversationList'

interface TaskHelperStore {
  /** A task runs in the current work-mode conversation. */
  isAnswering: boolean
  setIsAnswering: (isAnswering: boolean) => void
}

export const useTaskHelperStore = create<TaskHelperStore>()((set) => ({
  isAnswering: false,
  setIsAnswering: (isAnswering) => {
    set({ isAnswering })
    reportAnswer('task', { loading: false, complete: !isAnswering })
  },
}))

/** Ends what the current task conversation keeps running, so that another one can begin. */
export function resetTaskAssistantRuntime(): void {
  useTaskHelperStore.getState().setIsAnswering(false)
}

onConversationChange(resetTaskAssistantRuntime)
