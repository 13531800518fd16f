import { request as send, type IncomingMessage } from 'node:http'
import { duplexPair, Readable } from 'node:stream'
import { createService } from './server'

/**
 * The service within a test's own process. Calls take no port and no time of their own, so that a test which moves the
 * clock moves that of the service, too.
 * @param headers go with every call
 */
export function serviceWithoutPort(headers: () => Record<string, string>): typeof fetch {
  const server = createService()
  return async (address, init) => {
    const request = new Request(address, init)
    const { host, pathname, search } = new URL(request.url)
    const body = Buffer.from(await request.arrayBuffer())
    const [here, there] = duplexPair()
    server.emit('connection', there)
    const close = (): void => {
      here.destroy()
      there.destroy()
    }
    const answer = await new Promise<IncomingMessage>((resolve, reject) => {
      const call = send({
        createConnection: () => here,
        method: request.method,
        path: pathname + search,
        headers: { ...Object.fromEntries(request.headers), ...headers(), host, 'content-length': body.length },
      })
      call.on('response', resolve).on('error', reject).end(body)
      request.signal.addEventListener('abort', () => {
        close()
        reject(request.signal.reason as Error)
      })
    })
    return new Response(Readable.toWeb(answer) as ReadableStream, {
      status: answer.statusCode,
      headers: { 'content-type': answer.headers['content-type'] ?? '' },
    })
  }
}
