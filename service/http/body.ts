import type { IncomingMessage } from 'node:http'

/** Everything a caller sent by name, whether as query, JSON record or form. Repeated fields keep all their values. */
export type Fields = Record<string, unknown[]>

/** In bytes. The application's larger files go to routes that take the bytes as they come. */
const LARGEST = 32 * 1024 * 1024
/** Of all bodies that are being read: each takes its size several times. */
const MOST_AT_ONCE = 4 * LARGEST
let bytesInHand = 0

export class BadBody extends Error {}

/** The same in the order in which it came. */
export type Pairs = [name: string, value: unknown][]

export function toFields(pairs: Pairs): Fields {
  const fields: Fields = Object.create(null)
  for (const [name, value] of pairs) (fields[name] ??= []).push(value)
  return fields
}

export async function readBodyPairs(request: IncomingMessage): Promise<Pairs> {
  const body = await readBody(request)
  const type = request.headers['content-type'] ?? ''
  if (body.length === 0) return []
  try {
    if (type.includes('json')) {
      const record: unknown = JSON.parse(body.toString('utf8'))
      return record && typeof record === 'object' ? Object.entries(record) : []
    }
    if (!type.includes('form')) return []
    return [...(await new Response(new Uint8Array(body), { headers: { 'Content-Type': type } }).formData())]
  } catch {
    throw new BadBody(`The body is not what its type says (${type})`)
  }
}

export async function readBody(request: IncomingMessage, largest = LARGEST): Promise<Buffer> {
  if (Number(request.headers['content-length']) > largest) throw new BadBody('The body is too large')
  const chunks: Buffer[] = []
  let size = 0
  try {
    for await (const chunk of request as AsyncIterable<Buffer>) {
      size += chunk.length
      bytesInHand += chunk.length
      if (size > largest || bytesInHand > MOST_AT_ONCE) throw new BadBody('The body is too large')
      chunks.push(chunk)
    }
    return Buffer.concat(chunks)
  } finally {
    bytesInHand -= size
  }
}
