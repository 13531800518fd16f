import type { IncomingMessage, ServerResponse } from 'node:http'

/** As strict as an object store: a body with a content type of its own asks for more, and is refused. */
const takesObject = ({ url, headers }: IncomingMessage) =>
  url?.startsWith('/storage/') && headers['access-control-request-method'] === 'POST'

/** Lets the page program, which comes from a file or a development server, read the answers. */
export function allowOtherOrigins(request: IncomingMessage, response: ServerResponse) {
  const { origin, 'access-control-request-headers': headers } = request.headers
  response.setHeader('Access-Control-Allow-Origin', origin ?? '*')
  response.setHeader('Vary', 'Origin')
  if (origin) response.setHeader('Access-Control-Allow-Credentials', 'true')
  if (request.method !== 'OPTIONS') return
  response.setHeader('Access-Control-Allow-Methods', 'GET, POST, PUT, DELETE, OPTIONS')
  if (headers) response.setHeader('Access-Control-Allow-Headers', takesObject(request) ? 'authorization' : headers)
  response.setHeader('Access-Control-Max-Age', '600')
}
