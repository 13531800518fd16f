import type { IncomingMessage } from 'node:http'

/** Everything a caller sent by name, whether as query, JSON record or form. Repeated fields keep all their values. */
export type Fields = Record<string, unknown[]>

const LIMIT = 200 * 1024 * 1024

export class BadBody extends Error {}

export async function readFields(request: IncomingMessage, url: URL): Promise<Fields> {
  const fields: Fields = Object.create(null)
  const add = (name: string, value: unknown) => (fields[name] ??= []).push(value)
  for (const [name, value] of url.searchParams) add(name, value)

  const body = await readBody(request)
  const type = request.headers['content-type'] ?? ''
  if (body.length === 0) return fields
  try {
    if (type.includes('json')) {
      const record: unknown = JSON.parse(body.toString('utf8'))
      if (record && typeof record === 'object') for (const [name, value] of Object.entries(record)) add(name, value)
    } else if (type.includes('form')) {
      const form = await new Response(new Uint8Array(body), { headers: { 'Content-Type': type } }).formData()
      for (const [name, value] of form) add(name, value)
    }
  } catch {
    throw new BadBody(`The body is not what its type says (${type})`)
  }
  return fields
}

async function readBody(request: IncomingMessage): Promise<Buffer> {
  const chunks: Buffer[] = []
  let size = 0
  for await (const chunk of request as AsyncIterable<Buffer>) {
    size += chunk.length
    if (size > LIMIT) throw new BadBody('The body is too large')
    chunks.push(chunk)
  }
  return Buffer.concat(chunks)
}
