import type { DesktopPreferences } from '../../../shared/channels/preferences'
import { ask, onPush } from '../host'
import { mountFontSize } from './fontSize'
import { replacePreferences } from './store'

/** Links in answers open where the user's preference says: the host decides. */
function handleLinkClick(event: MouseEvent): void {
  if (event.button !== 0 || event.defaultPrevented || !(event.target instanceof Element)) return
  const link = event.target.closest<HTMLAnchorElement>('a[href]')
  if (!link?.closest('.markdown-body') || link.hasAttribute('download') || !/^https?:$/.test(link.protocol)) return
  event.preventDefault()
  ask('tab:open-conversation-link', link.href).catch((error: unknown) => console.warn('A link did not open', error))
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
