import type { DownloadItem, WebContents } from 'electron'
import type { Asker } from '../network/askers'
import { PRESS_LASTS, takeOnce, takePress } from '../network/presses'

/**
 * Each press in a site is good for one file, and a double click saves the same file once. Without a press a site saves one
 * at most; then the user is asked, once for each site until the application ends. Its frames count with it. A frame in an
 * own page saves nothing: the page has buttons for that.
 */
export class SiteDownloads {
  /** By origin. While the user is asked, and after a no, nothing more comes. */
  private readonly sites = new Map<string, 'has saved one' | 'may' | 'may not'>()

  constructor(private readonly ask: (site: string) => Promise<boolean>) {}

  /** Whether the page may save a file now; only the file that leads to the question waits for the answer. */
  judge(
    page: WebContents,
    { isTrusted, isInOwnPage, site }: Asker,
    file: Pick<DownloadItem, 'getFilename' | 'getTotalBytes'>,
  ): boolean | Promise<boolean> {
    if (isInOwnPage) return isTrusted
    const isPressed = isTrusted || takePress(page, PRESS_LASTS)
    // pages make the same file anew under another address
    if (!takeOnce(page, `${file.getFilename()} ${file.getTotalBytes()}`)) return false
    if (isPressed) return true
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
