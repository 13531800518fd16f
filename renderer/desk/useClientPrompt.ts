import { useEffect } from 'react'
import { onPush } from '../shell/host'
import type { WorkbenchDesk } from './WorkbenchDesk'

/** Puts a prompt from another window into the composer of a new conversation. */
export function useClientPrompt(desk: WorkbenchDesk): void {
  useEffect(() => onPush('desk:prompt', (prompt) => desk.takePrompt(prompt)), [desk])
}
