import { create } from 'zustand'

interface TaskHelperStore {
  /** A task runs in the current work-mode conversation. */
  isAnswering: boolean
  setIsAnswering: (isAnswering: boolean) => void
}

export const useTaskHelperStore = create<TaskHelperStore>()((set) => ({
  isAnswering: false,
  setIsAnswering: (isAnswering) => set({ isAnswering }),
}))

/** Ends what the current task conversation keeps running, so that another one can begin. */
export function resetTaskAssistantRuntime(): void {
  useTaskHelperStore.getState().setIsAnswering(false)
}
