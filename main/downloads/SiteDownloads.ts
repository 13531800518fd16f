import type { WebContents } from 'electron'
import { PRESS_LASTS, takePress } from '../network/presses'
import { isTrustedDomain } from '../network/UrlSecurity'
import { addressOf } from '../pages'

/**
 * Each press in a site is good for one file. Without a press it saves one at most; then the user is asked, once for each
 * site until the application ends.
 */
export class SiteDownloads {
  /** By origin. While the user is asked, and after a no, nothing more comes. */
  private readonly sites = new Map<string, 'has saved one' | 'may' | 'may not'>()

  constructor(private readonly ask: (site: string) => Promise<boolean>) {}

  /** Whether the page may save a file now; only the file that leads to the question waits for the answer. */
  judge(page: WebContents): boolean | Promise<boolean> {
    const address = addressOf(page)
    // a tab that shows nothing yet was opened by the user, for this file
    if (/^(about:blank)?$/.test(address) || isTrustedDomain(address) || takePress(page, PRESS_LASTS)) return true
    const { origin } = new URL(address)
    const known = this.sites.get(origin)
    if (known === 'has saved one') return this.decide(origin)
    if (known === undefined) this.sites.set(origin, 'has saved one')
    return known !== 'may not'
  }

  private async decide(origin: string): Promise<boolean> {
    this.sites.set(origin, 'may not')
    const mayGoOn = await this.ask(origin)
    if (mayGoOn) this.sites.set(origin, 'may')
    return mayGoOn
  }
}
