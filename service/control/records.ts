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

/** The newest ones, and in characters: a caller may send as much as it likes. */
const MOST = { records: 2_000, length: 30_000_000 }
/** Whoever uses this machine may read the records: what signs somebody in is left out, also of cookies and addresses. */
const SECRET = /password|pwd|token|session|signature|authorization/i
const SECRET_PART = new RegExp(`((?:${SECRET.source})\\w{0,20}(?:=|%3D))[^;&"\\\\\\s]*`, 'gi')
const withoutSecrets = (name: string, value: unknown): unknown => (SECRET.test(name) ? '***' : value)

const records: { path: string; text: string }[] = []
let length = 0

export function record(request: IncomingMessage, path: string, pairs: Pairs) {
  const shown: Fields = {}
  for (const [name, values] of Object.entries(toFields(pairs)))
    shown[name] = values.map((value) => withoutSecrets(name, describeFile(value)))
  const entry: RequestRecord = {
    at: new Date().toISOString(),
    method: request.method ?? '',
    path,
    headers: Object.fromEntries(
      Object.entries(request.headers).map(([name, value]) => [name, withoutSecrets(name, value)]),
    ),
    fields: shown,
    order: pairs.map(([name]) => name),
    baseParam: readBaseParam(request.headers),
  }
  const text = JSON.stringify(entry).replaceAll(SECRET_PART, '$1***')
  records.push({ path, text })
  length += text.length
  while (records.length > MOST.records || length > MOST.length) length -= records.shift()!.text.length
}

function describeFile(value: unknown): unknown {
  return value instanceof File ? { name: value.name, type: value.type, size: value.size } : value
}

export function recordsOf(path: string): RequestRecord[] {
  return records.filter((entry) => !path || entry.path === path).map(({ text }) => JSON.parse(text) as RequestRecord)
}

export function clearRecords() {
  records.length = 0
  length = 0
}
