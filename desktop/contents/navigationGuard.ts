/*
 * Decides whether a navigation goes on. `announce` notes the address that a page asks for, and the
 * next `mayGo` that is no redirect compares its own with it and uses it up.
 */
import { shellEvent } from '../shellObject'
import type { WebContents } from './webContents'

const withoutHash = (url: string): string => url.split('#')[0] ?? ''

/** Lets the host stop navigations that the page itself asks for. Those of the host are never asked about. */
export class NavigationGuard {
  private requested = ''

  constructor(private readonly contents: WebContents) {}

  announce(url: string): void {
    this.requested = url
  }

  mayGo(url: string, isRedirect: boolean): boolean {
    if (isRedirect) {
      if (!this.ask('will-redirect', url)) return false
      this.contents.emit('did-redirect-navigation', shellEvent({ url, isMainFrame: true }), url, false, true)
      return true
    }
    // The hash doesn't count: after `x#1` is announced, `x` is still the page's own wish.
    const ofPage = this.requested !== '' && withoutHash(this.requested) === withoutHash(url)
    this.requested = ''
    // If the first event is prevented, 'will-navigate' isn't emitted at all.
    return !ofPage || (this.ask('will-frame-navigate', url) && this.ask('will-navigate', url))
  }

  private ask(name: string, url: string): boolean {
    const event = shellEvent({ url, isMainFrame: true, isSameDocument: false, frame: this.contents.mainFrame })
    this.contents.emit(name, event, url)
    return !event.defaultPrevented
  }
}
