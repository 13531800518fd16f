/** Cookies and query parameters of the page. */

function decoded(text: string, decode: (text: string) => string): string {
  try {
    return decode(text)
  } catch {
    return text // a stray "%"
  }
}

export function getCookie(name: string, cookies = document.cookie): string {
  const start = `${name}=`
  const entries = cookies.split(';').map((entry) => decoded(entry.trimStart(), decodeURIComponent))
  return entries.find((entry) => entry.startsWith(start))?.slice(start.length) ?? ''
}

/** Escaped characters that separate parts of an address stay escaped. */
export function getQueryString(name: string, query = window.location.search): string | null {
  const start = `${name}=`
  const pair = query
    .slice(1)
    .split('&')
    .find((text) => text.startsWith(start))
  return pair === undefined ? null : decoded(pair.slice(start.length), decodeURI)
}

/** The address with these parameters added or changed. Empty and false values take their parameter away. */
export function setQueryString(parameters: Record<string, unknown>, address = window.location.href): string {
  const [, base = '', query = '', hash = ''] = /^([^?]*)\??([^?#]*)[^#]*(.*)$/.exec(address) ?? []
  const present = query.split('&').map((pair) => pair.split('=').slice(0, 2))
  const all = Object.entries({ ...(Object.fromEntries(present) as Record<string, unknown>), ...parameters })
  const pairs = all.filter(([, value]) => value).map(([name, value]) => `${name}=${String(value)}`)
  return base + (pairs.length > 0 ? `?${pairs.join('&')}` : '') + hash
}

/** Takes a parameter out of the page's address and answers what it was. */
export function resetBySearch(name = ''): string | null | undefined {
  const value = getQueryString(name)
  try {
    window.history.replaceState(window.history.state, '', setQueryString({ [name]: '' }))
    return value
  } catch (error) {
    console.warn('The address could not be changed', error)
    return undefined
  }
}
