/** The appearance that the host keeps, light or dark, and its mark on the document that the tokens follow. */
import { useSyncExternalStore } from 'react'
import type { AppearancePreference, DesktopAppearance } from '../../../shared/channels/appearance'
import '../../../shared/bridgeObjects'

let current: DesktopAppearance = { preference: 'light', resolved: 'light' }
const listeners = new Set<() => void>()

function apply(appearance: DesktopAppearance): void {
  current = appearance
  const root = document.documentElement
  root.toggleAttribute('data-theme-changing', true)
  root.dataset.theme = appearance.resolved
  root.style.colorScheme = appearance.resolved
  // only now: components compute their colours from the tokens of the new theme
  for (const listener of listeners) listener()
  // the first frame draws the new colours
  requestAnimationFrame(() => requestAnimationFrame(() => root.removeAttribute('data-theme-changing')))
}

/** Follows the host for the life of the page; called once, before anything is drawn. */
export function startAppearance(): void {
  apply(window.desktopAppearance?.initial ?? current)
  window.desktopAppearance?.subscribe(apply)
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

export const useAppearance = (): DesktopAppearance => useSyncExternalStore(subscribe, () => current)

/** Asks the host to keep the preference. The new appearance arrives as a push, in every window. */
export async function setAppearance(preference: AppearancePreference): Promise<void> {
  if (!window.desktopAppearance) throw new Error('appearance_unavailable')
  await window.desktopAppearance.set(preference)
}
