import { config } from '../../shell/environment'
import { mergeQuery, readSsoCookie } from './addresses'

const IDENTITY = { token: '', account_id: '', accountId: '', ssoSessionId: '' }
const withSlash = (origin: string): string => (origin.endsWith('/') ? origin : `${origin}/`)

/** The page's client of the sign-on site, which keeps the identity for the maker's other sites. */
export class SsoClient {
  private url = `${withSlash(config.AUTH_SITE)}SSOService`

  constructor() {
    this.init()
  }

  /** Takes an identity that came with the address out of sight and out of the history. */
  init(): void {
    const { href } = window.location
    const cleaned = mergeQuery(IDENTITY, href)
    if (cleaned !== href) window.history.replaceState(window.history.state, '', cleaned)
  }

  setOrigin({ ssoOrigin }: { ssoOrigin?: string; passportOrigin?: string }): void {
    if (ssoOrigin) this.url = `${withSlash(ssoOrigin)}SSOService`
  }

  /** Calls back only when the site has signed the user out. */
  logout(callback: (answer: unknown) => void): void {
    this.get('/login/do-logout', { ssoSessionId: readSsoCookie('ssoSessionId') ?? '' })
      .then(callback)
      .catch((error: unknown) => console.error('The sign-on site did not sign out:', error))
  }

  /**
   * Leaves the page for the site, which sets its own cookies and returns.
   * @param url the address to return to, as Base64 text
   */
  setSSOCookie(ssoSessionId: string, account_id: string, url: string): void {
    window.location.href = mergeQuery({ ssoSessionId, account_id, url }, `${this.url}/login/setcookies`)
  }

  private async get(path: string, fields: Record<string, string>): Promise<unknown> {
    // the time keeps answers out of the cache
    const query = new URLSearchParams({ ...fields, _: `${Date.now()}` })
    const response = await fetch(`${this.url}${path}?${query}`)
    if (!response.ok) throw new Error(`HTTP status ${response.status}`)
    const answer = (await response.json()) as { code?: number; desc?: string }
    if (answer.code !== 0) throw new Error(answer.desc ?? `Code ${answer.code}`)
    return answer
  }
}
