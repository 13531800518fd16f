import type { IncomingMessage, ServerResponse } from 'node:http'

/** A site may give its own name the address of this machine, and would then count as this origin. */
const OWN_HOSTS = /^(127\.0\.0\.1|localhost|\[::1\])(:\d+)?$/i

/**
 * Who reaches the port needn't be the application: any site that the user visits may try. Answers why a request is refused.
 * What stands under `control/` is for programs, and those name no origin.
 */
export function refuseSites({ url = '', headers }: IncomingMessage): string | undefined {
  if (!OWN_HOSTS.test(headers.host ?? '')) return 'This service answers to the address of this machine only'
  if (url.startsWith('/control/') && headers.origin !== undefined) return 'Pages may not control this service'
  return undefined
}

/**
 * The page program comes from a file, and its host lets it read all other answers. An object store is read by anybody who
 * knows the address, and as strict as one: a body with a content type of its own asks for more, and is refused.
 */
export function openStorage({ method, url, headers }: IncomingMessage, response: ServerResponse): void {
  const { origin, 'access-control-request-method': wanted, 'access-control-request-headers': names } = headers
  if (!url?.startsWith('/storage/') || !origin) return
  response.setHeader('Access-Control-Allow-Origin', origin)
  response.setHeader('Access-Control-Allow-Credentials', 'true')
  response.setHeader('Vary', 'Origin')
  if (method !== 'OPTIONS') return
  response.setHeader('Access-Control-Allow-Methods', 'GET, POST, PUT, DELETE, OPTIONS')
  if (names) response.setHeader('Access-Control-Allow-Headers', wanted === 'POST' ? 'authorization' : names)
  response.setHeader('Access-Control-Max-Age', '600')
}
