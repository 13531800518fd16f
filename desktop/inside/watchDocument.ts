import type { Host } from './host'
import { listenForGood } from './listenForGood'

/** Tells the host what Chromium's protocol has no events for: title, icons, and whether an element fills the screen. */
export function watchDocument(host: Host): void {
  // after a failed load the real shell shows an empty document, Chromium one of its own with rules of its own
  if (location.protocol === 'chrome-error:') {
    document.open()
    document.close()
  }
  let title: string | undefined
  let icons = ''

  const tellTitle = (): void => {
    const now = document.title
    if (now === title || (!now && title === undefined)) return
    title = now
    host.tell({ type: 'title', title })
  }
  const tellIcons = (): void => {
    const now = findIcons()
    if (now.length === 0 || now.join() === icons) return
    icons = now.join()
    host.tell({ type: 'icons', icons: now })
  }
  const look = (): void => {
    tellTitle()
    if (document.readyState !== 'loading') tellIcons()
  }

  watchHead(look)
  document.addEventListener('DOMContentLoaded', look)
  // the first document of a window that a page has opened may be there before this runs
  if (document.readyState !== 'loading') look()
  document.addEventListener('fullscreenchange', () =>
    host.tell({ type: 'full-screen', entered: document.fullscreenElement !== null }),
  )
}

/** The browser's own business, which headless Chromium leaves undone. A film in a frame has the keyboard there. */
export const leaveFullScreenByKey = (): void =>
  listenForGood('keydown', ({ isTrusted, key }) => {
    if (isTrusted && key === 'Escape' && document.fullscreenElement) void document.exitFullscreen()
  })

/** The head only: a page that streams text into its body must not pay for this. */
function watchHead(onChange: () => void): void {
  const observer = new MutationObserver(() => {
    observe()
    onChange()
  })
  const observe = (): void => {
    observer.observe(document, { childList: true })
    if (document.documentElement) observer.observe(document.documentElement, { childList: true })
    if (document.head)
      observer.observe(document.head, {
        subtree: true,
        childList: true,
        characterData: true,
        attributeFilter: ['href', 'rel'],
      })
  }
  observe()
}

function findIcons(): string[] {
  const named = [...document.querySelectorAll<HTMLLinkElement>('link[rel~=icon i]')].map((link) => link.href)
  if (named.some(Boolean)) return named.filter(Boolean)
  return location.protocol.startsWith('http') ? [`${location.origin}/favicon.ico`] : []
}
