/** Capabilities that other pages and other parts of this one ask for. */
import { getDefaultStore } from 'jotai'
import { type CapabilityOperation, isCapabilityComing, wantedCapabilityAtom } from '../chat'
import { currentBotId, judgeAnswering, openCompanion, refuseToLeave } from '../conversationList'
import { hasOpened } from '../shell/hasOpened'
import { ask } from '../shell/host'
import { tellFailure } from '../shell/tellFailure'
import type { WorkbenchDesk } from './WorkbenchDesk'

/** Those that have a window of their own. */
const windows = new Map<string, 'job' | 'research'>([
  ['resume_bot', 'job'],
  ['ondrel_paper', 'research'],
])
export const hasOwnWindow = (buttonsName: string): boolean => windows.has(buttonsName)
/** Those that are agents. */
const agents = new Map([['bot_deep_inference', 2442299]])

const { get, set } = getDefaultStore()

/**
 * The name is looked up among the windows, then among the agents; what is in neither goes to the
 * chat through wantedCapabilityAtom, if showChat agrees. So 'resume_bot' asks the host for the
 * 'job' window and never touches the chat.
 */
export function runOperation(desk: WorkbenchDesk, operation: CapabilityOperation): void {
  const { buttonsName, force } = operation
  const kind = windows.get(buttonsName)
  const botId = agents.get(buttonsName)
  // force lifts only the check for a running answer; an empty name or a capability that is still
  // coming ends here regardless.
  if (!buttonsName || isCapabilityComing(buttonsName) || (!force && judgeAnswering())) return
  if (kind) {
    void hasOpened(ask('feature-window:open', kind), '窗口未能打开，请重试')
  } else if (botId) {
    // The agent that is already open is left alone, and refuseToLeave is asked only when there is
    // something to leave.
    if (get(currentBotId) === botId || refuseToLeave()) return
    openCompanion({ botId }).catch((error: unknown) => tellFailure(error, '打开智能体失败'))
  } else if (desk.showChat()) set(wantedCapabilityAtom, operation)
}
