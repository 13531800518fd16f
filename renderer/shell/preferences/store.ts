/** The page's copy of the desktop preferences; the host owns them. */
import { useSyncExternalStore } from 'react'
import { DEFAULT_DESKTOP_PREFERENCES, type DesktopPreferences } from '../../../shared/channels/preferences'
import { ask } from '../host'

let current = DEFAULT_DESKTOP_PREFERENCES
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
