import type { Call } from './Call'

/** Answers with something other than an envelope. */
export function send({ response }: Call, type: string, body: string | Buffer, status = 200) {
  response.writeHead(status, { 'Content-Type': `${type}; charset=utf-8`, 'Cache-Control': 'no-store' })
  response.end(body)
}
