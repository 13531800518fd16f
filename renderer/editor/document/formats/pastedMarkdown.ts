import { beginsTable } from './tables'

const FEATURES = [
  /^#{1,6}\s+\S/m,
  /\*\*[^*\n]+\*\*/,
  /__[^_\n]+__/,
  /(?<!\*)\*[^*\s][^*\n]*\*(?!\*)/,
  /(?<!_)_[^_\s][^_\n]*_(?!_)/,
  /~~[^~\n]+~~/,
  /\^[^^<>\n]+\^/,
  /!\[[^[\]\n]*\]\([^()\n]+[()]/,
  /(?<!!)\[[^[\]\n]+\]\([^()\n]+[()]/,
  /^[ \t]*```/m,
  /`[^`\n]+`/,
  /^>\s+\S/m,
  /^[ \t]*[-*+]\s+\S/m,
  /^[ \t]*\d+\.\s+\S/m,
  /^[ \t]*([-*_])(?:[ \t]*\1){2,}[ \t]*$/m,
  /^\|.*\|[ \t]*$/m,
  /^[ \t|]*(?::?-+:?[ \t]*\|[ \t]*)+(?::?-+:?[ \t]*)?$/m,
]
const CERTAIN = [FEATURES[0]!, FEATURES[7]!, FEATURES[8]!]

/** Whether a pasted text was written as Markdown rather than as plain words. */
export function looksLikeMarkdown(text: string): boolean {
  if (!text.trim() || (text.length < 3 && !/[#*`>|[\]()_~^-]/.test(text))) return false
  const lines = text.split('\n')
  if (lines.some((line, at) => beginsTable(line, lines[at + 1]))) return true
  const bullets = lines.filter((line) => /^\s*[-*+]\s+\S/.test(line)).length
  const numbers = lines.filter((line) => /^\s*\d+\.\s+\S/.test(line)).length
  if (bullets >= 2 || (bullets === 0 && numbers >= 2) || CERTAIN.some((form) => form.test(text))) return true
  const found = FEATURES.filter((form) => form.test(text)).length
  return found >= 2 || (found === 1 && lines.length > 1 && text.length > 50)
}

/** Without the blank lines around it. Inside, everything stays as it was seen. */
export const normalizePastedMarkdown = (text: string): string =>
  text
    .replace(/\r\n?/g, '\n')
    .replace(/^(?:[ \t]*\n)+/, '')
    .trimEnd()
