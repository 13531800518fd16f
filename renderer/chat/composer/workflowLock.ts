import type { ChatRecord } from '../../conversation'

/** The agent has offered options and waits for the user to pick one. */
export function isWorkflowLocked(agentVersion: number | undefined, newest: ChatRecord | undefined): boolean {
  if ((agentVersion ?? 0) < 2 || !newest?.isWorkflowResp) return false
  const event = newest.workflowEventData
  return typeof event === 'object' && event !== null && 'option' in event && hasContent(event.option)
}

const hasContent = (option: unknown): boolean => (Array.isArray(option) ? option.length > 0 : Boolean(option))
