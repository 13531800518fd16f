import type { IncomingMessage } from 'node:http'
import { type Fields, type Pairs, toFields } from '../http/body'
import { readBaseParam } from '../vedrix/identity'

/** One request as a test wants to see it. */
export interface RequestRecord {
  at: string
  method: string
  path: string
  headers: Record<string, unknown>
  /** Query and body by name, each with all its values. */
  fields: Fields
  /** The names of all values, in the order in which they came. */
  order: string[]
  /** What the writing editor told about its conversation. */
  baseParam?: ReturnType<typeof readBaseParam>
}

const KEPT = 2_000
const SECRET = ['accountPwd', 'password']
const records: RequestRecord[] = []

export function record(request: IncomingMessage, path: string, pairs: Pairs) {
  const shown: Fields = {}
  for (const [name, values] of Object.entries(toFields(pairs)))
    shown[name] = SECRET.includes(name) ? ['***'] : values.map(describeFile)
  records.push({
    at: new Date().toISOString(),
    method: request.method ?? '',
    path,
    headers: request.headers,
    fields: shown,
    order: pairs.map(([name]) => name),
    baseParam: readBaseParam(request.headers),
  })
  if (records.length > KEPT) records.shift()
}

function describeFile(value: unknown): unknown {
  return value instanceof File ? { name: value.name, type: value.type, size: value.size } : value
}

export function recordsOf(path: string): RequestRecord[] {
  return records.filter((entry) => !path || entry.path === path)
}

export function clearRecords() {
  records.length = 0
}
