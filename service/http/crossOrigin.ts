import type { IncomingMessage, ServerResponse } from 'node:http'

/** Lets the page program, which comes from a file or a development server, read the answers. */
export function allowOtherOrigins(request: IncomingMessage, response: ServerResponse) {
  const { origin, 'access-control-request-headers': headers } = request.headers
  response.setHeader('Access-Control-Allow-Origin', origin ?? '*')
  response.setHeader('Vary', 'Origin')
  if (origin) response.setHeader('Access-Control-Allow-Credentials', 'true')
  if (request.method !== 'OPTIONS') return
  response.setHeader('Access-Control-Allow-Methods', 'GET, POST, PUT, DELETE, OPTIONS')
  if (headers) response.setHeader('Access-Control-Allow-Headers', headers)
  response.setHeader('Access-Control-Max-Age', '600')
}
