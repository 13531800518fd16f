import { useTaskHelperStore } from '../conversation'
import { onConversationChange, reportAnswer } from '../conversationList'

useTaskHelperStore.subscribe(({ isAnswering }) => reportAnswer('task', { loading: false, complete: !isAnswering }))

/** Ends what the current task conversation keeps running, so that another one can begin. */
export function resetTaskAssistantRuntime(): void {
  useTaskHelperStore.getState().setIsAnswering(false)
}

onConversationChange(resetTaskAssistantRuntime)
