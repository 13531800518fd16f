/** What the desk asks for once when it starts. Nobody waits for it: after a failure the former values stay. */
import { getDefaultStore } from 'jotai'
import { chatWithDeepThinkAtom, loadMemorySwitches, memoryRecommendationsAtom } from '../conversation'
import { checkUserInfo, getPermission, getTaskMemoryRecommend } from '../shell/api'
import { permissionAtom } from '../shell/state/account'
import { ask } from '../shell/host'
import { dropOldFiles } from '../uploads'

const { get, set } = getDefaultStore()

export async function loadPermissions(): Promise<void> {
  const permissions = await getPermission()
  if (!permissions) return
  set(permissionAtom, permissions)
  await ask('store:set', 'permission-data', permissions)
}

/** Older versions stored whether deep thinking was on. */
function convertAnswerMode(): void {
  const stored: unknown = get(chatWithDeepThinkAtom)
  if (typeof stored === 'boolean') set(chatWithDeepThinkAtom, stored ? 'deep_think' : 'fast_think')
}

async function loadMemorySuggestions(): Promise<void> {
  set(memoryRecommendationsAtom, (await getTaskMemoryRecommend()) ?? null)
}

export function loadDeskData(): void {
  convertAnswerMode()
  const loads = [loadPermissions(), loadMemorySwitches(), loadMemorySuggestions(), checkUserInfo(), dropOldFiles()]
  void Promise.allSettled(loads)
}
