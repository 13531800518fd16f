import type { WebContents } from 'electron'
import type { Asker } from '../network/askers'
import { isAskedTwice, PRESS_LASTS, takePress } from '../network/presses'

/**
 * Each press in a site is good for one file, which a double click saves once. Without a press it saves one at most; then the user is asked, once for each
 * site until the application ends. Its frames count with it. A frame in an own page saves nothing: the page has buttons
 * for that.
 */
export class SiteDownloads {
  /** By origin. While the user is asked, and after a no, nothing more comes. */
  private readonly sites = new Map<string, 'has saved one' | 'may' | 'may not'>()

  constructor(private readonly ask: (site: string) => Promise<boolean>) {}

  /** Whether the page may save a file now; only the file that leads to the question waits for the answer. */
  judge(page: WebContents, { isTrusted, isInOwnPage, site }: Asker, address: string): boolean | Promise<boolean> {
    if (isAskedTwice(page, address)) return false
    if (isTrusted || isInOwnPage) return isTrusted
    if (takePress(page, PRESS_LASTS)) return true
    const known = this.sites.get(site)
    if (known === 'has saved one') return this.decide(site)
    if (known === undefined) this.sites.set(site, 'has saved one')
    return known !== 'may not'
  }

  private async decide(site: string): Promise<boolean> {
    this.sites.set(site, 'may not')
    const mayGoOn = await this.ask(site)
    if (mayGoOn) this.sites.set(site, 'may')
    return mayGoOn
  }
}
