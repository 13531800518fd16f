import { atom, getDefaultStore } from 'jotai'
import type { MemorySwitchStatus, TaskMemoryConfig } from '../../shared/service/account'
import { getMemorySwitchStatus } from '../shell/api'
import { onPush } from '../shell/host'
import { persistedAtom } from '../shell/state/persistedAtom'

/** The three switches of the long-term memory, as the service last told them. */
export const openMemoryChatAtom = persistedAtom<MemorySwitchStatus['enable']>('openMemoryChatAtom', false)
export const memorizeHistoryChatAtom = persistedAtom<MemorySwitchStatus['chatHistoryEnable']>(
  'memorizeHistoryChatAtom',
  false,
)
export const openMemoryRecommendationsAtom = persistedAtom<MemorySwitchStatus['promptEnable']>(
  'openMemoryRecommendationsAtom',
  false,
)

export const memoryRecommendationsAtom = atom<unknown[] | null>(null)
export const taskMemoryConfigAtom = atom<TaskMemoryConfig | null>(null)
/** The memory that the next question takes along; all three fields or none. */
export const chatWithTaskMemoryAtom = atom<{ taskType?: string; sceneId?: string; intent?: string }>({})

export function takeMemorySwitches(status: MemorySwitchStatus): void {
  const { set } = getDefaultStore()
  set(openMemoryChatAtom, status.enable)
  set(memorizeHistoryChatAtom, status.chatHistoryEnable)
  set(openMemoryRecommendationsAtom, status.promptEnable)
}

export async function loadMemorySwitches(): Promise<MemorySwitchStatus | undefined> {
  const status = await getMemorySwitchStatus()
  if (status) takeMemorySwitches(status)
  return status
}

/** Takes what another window switched. The returned function ends it. */
export const followMemorySwitches = (): (() => void) =>
  onPush('store:changed', (key, value) => {
    if (key === 'memory-switches' && value) takeMemorySwitches(value as MemorySwitchStatus)
  })
