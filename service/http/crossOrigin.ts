import type { IncomingHttpHeaders, IncomingMessage, ServerResponse } from 'node:http'

/** A site may give its own name the address of this machine, and would then count as this origin. */
const OWN_HOSTS = /^(127\.0\.0\.1|localhost|\[::1\])(:\d+)?$/i

/** Where the page program comes from, as browsers name it. */
const FILE_ORIGINS = ['file://', 'null']

/** The address that a request asks for, as everybody here must read it; undefined where it is none. */
export function addressOf({ url = '/', headers }: IncomingMessage): URL | undefined {
  const base = `http://${headers.host}`
  return URL.canParse(url, base) ? new URL(url, base) : undefined
}

/** Programs name neither; "none" is an address that the user has typed. */
const isFromPage = ({ origin, 'sec-fetch-site': site = 'none' }: IncomingHttpHeaders): boolean =>
  origin !== undefined || site !== 'none'

/**
 * Who reaches the port needn't be the application: any site that the user visits may try. Answers why a request is refused.
 * What stands under `control/` is for programs.
 */
export function refuseSites(request: IncomingMessage): string | undefined {
  if (!OWN_HOSTS.test(request.headers.host ?? '')) return 'This service answers to the address of this machine only'
  const address = addressOf(request)
  if (!address) return 'This is no address'
  if (!address.pathname.startsWith('/control/')) return undefined
  if (isFromPage(request.headers)) return 'Pages may not control this service'
  // a form has another one, whoever sends it: no page gets this one past a browser without asking
  const { 'content-type': type = 'application/json' } = request.headers
  return /^application\/json\b/i.test(type) ? undefined : 'The control takes application/json only'
}

/** For sockets, and whatever else no browser keeps a site from reading: open to programs and pages of this machine. */
export function isFromThisMachine(request: IncomingMessage): boolean {
  const { host = '', origin } = request.headers
  if (!OWN_HOSTS.test(host) || !addressOf(request)) return false
  return origin === undefined || FILE_ORIGINS.includes(origin) || OWN_HOSTS.test(origin.replace(/^https?:\/\//, ''))
}

/**
 * The page program comes from a file, and its host lets it read all other answers. An object store is read by anybody who
 * knows the address, and as strict as one: a body with a content type of its own asks for more, and is refused.
 */
export function openStorage({ method, headers }: IncomingMessage, url: URL, response: ServerResponse): void {
  const { origin, 'access-control-request-method': wanted, 'access-control-request-headers': names } = headers
  if (!url.pathname.startsWith('/storage/') || !origin) return
  response.setHeader('Access-Control-Allow-Origin', origin)
  response.setHeader('Access-Control-Allow-Credentials', 'true')
  response.setHeader('Vary', 'Origin')
  if (method !== 'OPTIONS') return
  response.setHeader('Access-Control-Allow-Methods', 'GET, POST, PUT, DELETE, OPTIONS')
  if (names) response.setHeader('Access-Control-Allow-Headers', wanted === 'POST' ? 'authorization' : names)
  response.setHeader('Access-Control-Max-Age', '600')
}
