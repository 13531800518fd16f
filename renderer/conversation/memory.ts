import { atom, getDefaultStore } from 'jotai'
import type { MemorySwitchStatus, TaskMemoryConfig } from '../../shared/service/account'
import { getMemorySwitchStatus } from '../shell/api'
import { onPush, tell } from '../shell/host'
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

/** A load that was on its way when something newer came is void. */
let newest = 0

function takeMemorySwitches(status: MemorySwitchStatus): void {
  newest++
  const { set } = getDefaultStore()
  set(openMemoryChatAtom, status.enable)
  set(memorizeHistoryChatAtom, status.chatHistoryEnable)
  set(openMemoryRecommendationsAtom, status.promptEnable)
}

/** What the service has said holds for every open page: none may go on using a memory that is off. */
export function shareMemorySwitches(status: MemorySwitchStatus): void {
  takeMemorySwitches(status)
  tell('session:memory-switched', status)
}

/**
 * Tells the other pages of a switch that is being pressed, before the service has answered: the page that asks may be
 * closed by then. Without a change they take back what still holds.
 */
export function announceMemorySwitches(change: Partial<MemorySwitchStatus> = {}): void {
  newest++
  const { get } = getDefaultStore()
  const known: MemorySwitchStatus = {
    enable: get(openMemoryChatAtom),
    chatHistoryEnable: get(memorizeHistoryChatAtom),
    promptEnable: get(openMemoryRecommendationsAtom),
  }
  tell('session:memory-switched', { ...known, ...change })
}

export async function loadMemorySwitches(): Promise<void> {
  const turn = ++newest
  const status = await getMemorySwitchStatus()
  if (status && turn === newest) shareMemorySwitches(status)
}

/** Takes what another page has learned. The returned function ends it. */
export const followMemorySwitches = (): (() => void) => onPush('session:memory-switches', takeMemorySwitches)
