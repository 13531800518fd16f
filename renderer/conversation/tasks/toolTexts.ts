/** Reading and shortening what tools return: texts, JSON in texts, records inside records. */
import { asItCame, parseWithoutNulls } from '../../../shared/nulls'
import { clipBlock } from '../../shell/texts/clip'
import { asFields, type Fields } from '../values'

/** The first text that says something, trimmed. Unlike `firstText` it passes over numbers and mere spaces. */
export const firstWords = (...values: unknown[]): string =>
  values.find((value): value is string => typeof value === 'string' && value.trim() !== '')?.trim() ?? ''

export const firstArray = (...values: unknown[]): unknown[] =>
  values.find((value): value is unknown[] => Array.isArray(value)) ?? []

/** The same list without empty entries. */
export const firstFilledArray = (...values: unknown[]): unknown[] => firstArray(...values).filter(Boolean)

export function isLongText(text: string, limit = 120): boolean {
  const trimmed = text.trim()
  return trimmed.length >= limit || trimmed.split('\n').filter((line) => line.trim() !== '').length >= 3
}

/** A text as it is, anything else as readable JSON. */
export function stringifyValue(value: unknown): string {
  if (value === undefined || value === null || value === '') return ''
  if (typeof value === 'string') return value
  try {
    // in the data of a tool, null is a value like any other
    return JSON.stringify(value, (_name, member: unknown) => asItCame(member), 2) ?? ''
  } catch {
    return `${value as string}`
  }
}

const FENCES = /^```(?:json)?|```$/gi

/** JSON in a text, with or without a fence around it; anything else comes back unchanged. */
export function parseJsonText(value: unknown): unknown {
  if (typeof value !== 'string') return value
  const text = value.trim().replaceAll(FENCES, '').trim()
  if (!text.startsWith('{') && !text.startsWith('[')) return value
  try {
    return parseWithoutNulls(text)
  } catch {
    return value
  }
}

const firstPresent = (...values: unknown[]): unknown => values.find((value) => value !== undefined && value !== null)

/** The record that a tool call carries, with the fields of the record inside it. */
export function parseToolPayload(value: unknown): unknown {
  const parsed = asFields(parseJsonText(value))
  if (!parsed) return parseJsonText(value)
  const record = parsed.data ?? parsed
  const fields = asFields(record)
  if (!fields) return record
  const inner = asFields(parseJsonText(firstPresent(fields.content, fields.output, fields.result)))
  return inner && inner !== fields ? { ...fields, ...inner } : fields
}

/** Lifts the fields of `result`, and of its `data`, into the record. */
export function unwrapToolResult(record: unknown): unknown {
  const fields = asFields(record)
  const result = asFields(parseJsonText(fields?.result))
  return fields && result ? { ...fields, ...result, ...asFields(result.data), result } : record
}

const WRAPPER = /^\s*<untrusted_tool_result\b[^>]*>([^]*?)<\/untrusted_tool_result>\s*$/i
const NOTICE = /^\s*The following content was retrieved from an external source[^]*?inside this block[^\n]*(?:\n|$)/

/** What an outside source wrote, without the service's warning around it. */
export function stripUntrustedWrapper(text: string): string {
  const [, inside = text] = WRAPPER.exec(text) ?? []
  return inside.replace(NOTICE, '').trim()
}

/** The part of a Markdown text under a heading like "## Workflow"; empty when it has none. */
export function markdownSection(text: string, heading: string, limit = 520): string {
  const start = text.toLowerCase().indexOf(heading.toLowerCase())
  if (start < 0) return ''
  const [section = ''] = text.slice(start + heading.length).split(/\n(?=#{2,4}\s)/)
  return clipBlock(section.replaceAll(/\n{3,}/g, '\n\n'), limit)
}

const RESULT_NAMES = [
  'results',
  'evidence',
  'Evidence',
  'items',
  'web',
  'searchResults',
  'search_results',
  'organic_results',
  'organicResults',
  'news',
  'pages',
  'sources',
  'matched_hits',
  'candidate_hits',
  'hits',
  'data',
  'output',
  'result',
  'content',
  'body',
  'response',
]
const DEEPEST = 5

/** What a search has found, wherever its answer keeps it. */
export function collectSearchResults(payload: unknown): unknown[] {
  const visited = new Set<unknown>()
  const collect = (value: unknown, depth: number): unknown[] => {
    if (depth > DEEPEST || !value || visited.has(value)) return []
    visited.add(value)
    if (typeof value === 'string') {
      const parsed = parseJsonText(value)
      const inside = parsed === value ? parseJsonText(stripUntrustedWrapper(value)) : parsed
      return typeof inside === 'string' ? [] : collect(inside, depth + 1)
    }
    if (Array.isArray(value)) return value.filter(Boolean)
    const fields: Fields = asFields(value) ?? {}
    return RESULT_NAMES.flatMap((name) => collect(fields[name], depth + 1))
  }
  return collect(payload, 0)
}
