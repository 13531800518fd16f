/** Pieces of Markdown from which the details of tool calls are put together. */
import { firstWords, asFields, type Fields } from '../../../conversation'

type Block = string | false | undefined

export const joinBlocks = (...blocks: readonly Block[]): string => blocks.filter(Boolean).join('\n\n')

/** "**检索词：** …"; nothing without a value. */
export const fieldLine = (label: string, value: unknown): string => {
  const text = typeof value === 'number' ? String(value) : firstWords(value)
  return text && `**${label}：** ${text}`
}

export const bullets = (items: readonly string[]): string => items.map((item) => `- ${item}`).join('\n')

/** A code block whose fence is longer than any in the text. */
export function fence(text: string, mark = 'text'): string {
  if (!text) return ''
  const longest = Math.max(2, ...(text.match(/`{3,}/g) ?? []).map((ticks) => ticks.length))
  const ticks = '`'.repeat(longest + 1)
  return `${ticks}${mark}\n${text}\n${ticks}`
}

export const code = (text: string): string => text && `\`${text}\``

/** A link, or its label alone where the address leads nowhere. */
export const link = (label: string, address: string): string =>
  address ? `[${label.replaceAll(/[[\]]/g, '\\$&')}](${address.replaceAll(/[\s()]/g, encodeURIComponent)})` : label

export const fieldsOf = (value: unknown): Fields => asFields(value) ?? {}

/** The first text among these fields. */
export const pick = (record: Fields, ...names: string[]): string => firstWords(...names.map((name) => record[name]))

/** An entry that is a text itself, or has one in these fields. */
export const entryText = (entry: unknown, ...names: string[]): string =>
  typeof entry === 'string' ? entry.trim() : pick(fieldsOf(entry), ...names)
