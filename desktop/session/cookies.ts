/*
 * Reads and writes the cookies of one browser context over Chromium's protocol and presents them
 * in Electron's form. Chromium hands over the cookies of the whole context, so filters are applied
 * here, after the conversion. Writing ends with reading back, which decides what the "changed"
 * event tells. Removing is a write with an expiry long past.
 */
import type { Cookie, CookiesGetFilter, CookiesSetDetails } from 'electron'
import { browser } from '../chromium/browser'
import type { Protocol } from '../chromium/protocol'
import { shellEvent, ShellObject } from '../shellObject'

const SAME_SITE = { Strict: 'strict', Lax: 'lax', None: 'no_restriction' } as const

export class Cookies extends ShellObject {
  constructor(private readonly contextId: () => Promise<string | undefined>) {
    super()
  }

  async get(filter: CookiesGetFilter): Promise<Cookie[]> {
    const { cookies } = await browser.send('Storage.getCookies', { browserContextId: await this.contextId() })
    return cookies.map(toCookie).filter((cookie) => fits(cookie, filter))
  }

  async set(details: CookiesSetDetails): Promise<void> {
    const { name = '', value = '', url, domain, path, secure, httpOnly, expirationDate, sameSite } = details
    // Without a sameSite the cookie is written as Lax, while "unspecified" sends no value at all.
    const names = { strict: 'Strict', lax: 'Lax', no_restriction: 'None', unspecified: undefined } as const
    await browser.send('Storage.setCookies', {
      browserContextId: await this.contextId(),
      cookies: [
        {
          name,
          value,
          url,
          domain,
          path,
          secure,
          httpOnly,
          expires: expirationDate,
          sameSite: names[sameSite ?? 'lax'],
        },
      ],
    })
    // Chromium decides what it keeps, so the cookie is looked up again. When none is found, as
    // after remove(), the event carries the bare name and value and says "removed".
    const [cookie] = await this.get({ url, name })
    this.emit('changed', shellEvent(), cookie ?? { name, value }, 'explicit', !cookie)
  }

  async remove(url: string, name: string): Promise<void> {
    await this.set({ url, name, value: '', expirationDate: 1 })
  }

  async flushStore(): Promise<void> {
    // Chromium writes them at its end
  }
}

const toCookie = (cookie: Protocol.Network.Cookie): Cookie => ({
  name: cookie.name,
  value: cookie.value,
  domain: cookie.domain,
  hostOnly: !cookie.domain.startsWith('.'),
  path: cookie.path,
  secure: cookie.secure,
  httpOnly: cookie.httpOnly,
  session: cookie.session,
  ...(cookie.session ? {} : { expirationDate: cookie.expires }),
  sameSite: cookie.sameSite ? SAME_SITE[cookie.sameSite] : 'unspecified',
})

/**
 * The added dots compare whole labels: "a.site.test" is below "site.test", "notsite.test" isn't. A
 * host is also below itself.
 */
const below = (host: string, domain: string): boolean => `.${host}`.endsWith(`.${domain.replace(/^\./, '')}`)

export function fits(
  cookie: Cookie,
  { url, name, domain, path, secure, session, httpOnly }: CookiesGetFilter,
): boolean {
  const wanted = { name, path, secure, session, httpOnly }
  // An undefined field asks for nothing, but false does: { secure: false } leaves out secure
  // cookies.
  for (const [key, value] of Object.entries(wanted))
    if (value !== undefined && cookie[key as keyof Cookie] !== value) return false
  if (domain !== undefined && !below((cookie.domain ?? '').replace(/^\./, ''), domain)) return false
  return url === undefined || isSentTo(cookie, new URL(url))
}

function isSentTo(
  { domain = '', hostOnly, path = '/', secure }: Cookie,
  { hostname, pathname, protocol }: URL,
): boolean {
  if (hostOnly ? hostname !== domain : !below(hostname, domain)) return false
  // The path "/docs" covers "/docs" and "/docs/a", but not "/docsx".
  const inPath = pathname === path || pathname.startsWith(path.endsWith('/') ? path : `${path}/`)
  return inPath && (!secure || protocol === 'https:' || hostname === 'localhost')
}
