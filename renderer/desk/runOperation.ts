/** Capabilities that other pages, other parts of this one and its address ask for. */
import { getDefaultStore } from 'jotai'
import { type CapabilityOperation, isCapabilityComing, wantedCapabilityAtom } from '../chat'
import { currentBotId, judgeAnswering, openCompanion } from '../conversationList'
import { eventBus } from '../shell/eventBus'
import { ask } from '../shell/host'
import { popups } from '../shell/popups'
import { tellFailure } from '../shell/tellFailure'
import { resetBySearch } from '../shell/utilities'
import type { WorkbenchDesk } from './WorkbenchDesk'

/** Those that have a window of their own. */
const windows = new Map<string, 'job' | 'research'>([
  ['resume_bot', 'job'],
  ['ondrel_paper', 'research'],
])
/** Those that are agents. */
const agents = new Map([['bot_deep_inference', 2442299]])

const { get, set } = getDefaultStore()

export function runOperation(desk: WorkbenchDesk, operation: CapabilityOperation): void {
  const { buttonsName, force } = operation
  const kind = windows.get(buttonsName)
  const botId = agents.get(buttonsName)
  if (!buttonsName || isCapabilityComing(buttonsName) || (!force && judgeAnswering())) return
  if (kind) {
    ask('feature-window:open', kind).catch(() => void popups.message.error('窗口未能打开，请重试'))
  } else if (botId) {
    if (get(currentBotId) === botId) return
    openCompanion({ botId }).catch((error: unknown) => tellFailure(error, '打开智能体失败'))
  } else if (desk.showChat()) set(wantedCapabilityAtom, operation)
}

/** Runs what is asked for until the returned function is called. */
export function followOperations(desk: WorkbenchDesk): () => void {
  const initPage = resetBySearch('initPage') || capabilityOf(resetBySearch('tab'))
  // anybody may make such a link, and only the user opens windows
  if (initPage && !windows.has(initPage)) runOperation(desk, { buttonsName: initPage })
  return eventBus.on('handleOperationClick', (operation) => runOperation(desk, operation))
}

/** Links of the service name research in this way, too. */
const capabilityOf = (tab: string | null | undefined): string => (tab === 'ai_search' ? tab : '')
