/*
 * Keeps the choice between light, dark and system, applies it to nativeTheme and tells the
 * program's own pages. The stored value is the source of the preference, while the resolved colour
 * is read from nativeTheme, so themeSource must be set before that colour reflects the choice.
 * Changes go out by broadcast, and a page made just before a change is caught up at its first
 * dom-ready.
 */
import { app, nativeTheme, type WebContents } from 'electron'
import type { AppearancePreference, DesktopAppearance } from '../../shared/channels/appearance'
import { answer, answerSync, programPage, safeSendToWebContents } from '../messages'
import { ownPages } from '../pages'
import { mainStore } from '../store/mainStore'

const storeKey = 'desktop-appearance-v1'
const preferences: readonly unknown[] = ['light', 'dark', 'system'] satisfies AppearancePreference[]
const isPreference = (value: unknown): value is AppearancePreference => preferences.includes(value)

/**
 * A missing or unknown stored value counts as 'light'.
 */
export function getAppearance(): DesktopAppearance {
  const stored = mainStore.get(storeKey)
  return {
    preference: isPreference(stored) ? stored : 'light',
    resolved: nativeTheme.shouldUseDarkColors ? 'dark' : 'light',
  }
}

/** Takes up the stored choice; before the first window, so that nothing flashes in the wrong colour. */
export function initAppearance(): void {
  nativeTheme.themeSource = getAppearance().preference
  nativeTheme.on('updated', broadcastAppearance)
  app.on('web-contents-created', (_event, page) => catchUp(page))
  answerSync('appearance:initial', getAppearance)
  answer('appearance:set', programPage, (_request, preference) => setAppearance(preference), 'appearance_denied')
}

/** A page knows the appearance of the moment when it was made; until its first document is there it hears nothing. */
function catchUp(page: WebContents): void {
  const { preference, resolved } = getAppearance()
  page.once('dom-ready', () => {
    const now = getAppearance()
    // Made under light and loaded under dark, a page is told; if both values are as before,
    // nothing is sent.
    const isOld = now.preference !== preference || now.resolved !== resolved
    if (isOld && ownPages().includes(page)) safeSendToWebContents(page, 'appearance:changed', now)
  })
}

function setAppearance(preference: unknown): DesktopAppearance {
  if (!isPreference(preference)) throw new Error('appearance_denied')
  mainStore.set(storeKey, preference)
  nativeTheme.themeSource = preference
  // Going from 'dark' to 'system' on a dark machine changes only the preference, which the theme
  // event may not report.
  broadcastAppearance()
  return getAppearance()
}

function broadcastAppearance(): void {
  const appearance = getAppearance()
  for (const page of ownPages()) safeSendToWebContents(page, 'appearance:changed', appearance)
}
