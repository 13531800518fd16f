/** The page's copy of the desktop preferences; the host owns them. */
import { useSyncExternalStore } from 'react'
import type { DesktopPreferences } from '../../../shared/channels/preferences'
import { ask } from '../host'

export const desktopPreferenceDefaults: DesktopPreferences = {
  linkOpenMode: 'smart',
  fontSizeLevel: 2,
  keepAwake: false,
  runWhileLocked: false,
  proxyMode: 'system',
}

let current = desktopPreferenceDefaults
const listeners = new Set<() => void>()

export function replacePreferences(preferences: DesktopPreferences): void {
  current = preferences
  for (const listener of listeners) listener()
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

export const useDesktopPreferences = (): DesktopPreferences => useSyncExternalStore(subscribe, () => current)

/** Rejects with the host's refusal. */
export async function setDesktopPreference<K extends keyof DesktopPreferences>(
  key: K,
  value: DesktopPreferences[K],
): Promise<void> {
  replacePreferences(await ask('preferences:set', key, value))
}
