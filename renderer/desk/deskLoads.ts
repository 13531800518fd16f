/** What the desk asks for once when it starts. Nobody waits for it: after a failure the former values stay. */
import { getDefaultStore } from 'jotai'
import { normalizeActiveVcn } from '../speech'
import { checkUserInfo, getPermission, getTaskMemoryRecommend } from '../shell/api'
import { activeVcn } from '../speech'
import { chatWithDeepThinkAtom, loadMemorySwitches, memoryRecommendationsAtom } from '../conversation'
import { permissionAtom } from '../shell/state/account'
import { ask, onPush } from '../shell/host'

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
  const loads = [loadPermissions(), loadMemorySwitches(), loadMemorySuggestions(), checkUserInfo()]
  void Promise.allSettled(loads)
}

const voiceOf = (value: unknown, ...fields: string[]): unknown => {
  const record = value !== null && typeof value === 'object' ? (value as Record<string, unknown>) : {}
  return fields.map((field) => record[field]).find(Boolean)
}

/** Takes the voice that the user has chosen, now and whenever it changes in another window. */
export function followVoice(): () => void {
  let isKnown = false
  const take = (voice: unknown): void => {
    if (!voice) return
    isKnown = true
    set(activeVcn, normalizeActiveVcn(voice))
  }
  const end = onPush('speech:voice', (choice) => take(voiceOf(choice, 'vcn', 'vnc')))
  ask('store:get', 'vcn').then(
    (stored) => {
      // a voice announced meanwhile is newer
      if (!isKnown) take(voiceOf(stored, 'vcn'))
    },
    () => {},
  )
  return () => {
    isKnown = true
    end()
  }
}
