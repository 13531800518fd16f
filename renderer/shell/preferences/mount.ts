import type { DesktopPreferences } from '../../../shared/channels/preferences'
import { ask, onPush } from '../host'
import { mountFontSize } from './fontSize'
import { replacePreferences } from './store'

/** Links in answers and documents open where the user's preference says: the host decides. */
export function openConversationLink(address: string): void {
  ask('tab:open-conversation-link', address).catch((error: unknown) => console.warn('A link did not open', error))
}

function handleLinkClick(event: MouseEvent): void {
  if (event.button !== 0 || event.defaultPrevented || !(event.target instanceof Element)) return
  const link = event.target.closest<HTMLAnchorElement>('a[href]')
  if (!link?.closest('.markdown-body') || link.hasAttribute('download') || !/^https?:$/.test(link.protocol)) return
  event.preventDefault()
  openConversationLink(link.href)
}

/** Follows the host's preferences. The returned function ends it. */
export function mountDesktopPreferences(): () => void {
  const fontSize = mountFontSize()
  let overtaken = false
  function take(preferences: DesktopPreferences): void {
    overtaken = true
    replacePreferences(preferences)
    fontSize.apply(preferences.fontSizeLevel)
  }

  const endPush = onPush('preferences:changed', take)
  ask('preferences:get').then(
    (preferences) => overtaken || take(preferences),
    () => {}, // the defaults stay
  )
  document.addEventListener('click', handleLinkClick)
  return () => {
    overtaken = true
    endPush()
    document.removeEventListener('click', handleLinkClick)
    fontSize.dispose()
  }
}
