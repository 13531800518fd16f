/** Where fenced code begins and ends, for all who go through a text line by line. */

/** Three or more backticks or tildes with any name, also right behind the mark of an item. */
const OPENING = /^([ \t]*(?:(?:[-*+]|\d{1,9}\.)[ \t]+)?)(`{3,}|~{3,}(?!~))([^`]*)$/

export interface Fence {
  /** The indentation, and the mark of the item. */
  before: string
  marks: string
  info: string
}

export function openingFence(line: string): Fence | undefined {
  const [, before = '', marks, info = ''] = OPENING.exec(line) ?? []
  return marks ? { before, marks, info: info.trim() } : undefined
}

/** The end may stand behind the last line of code, which is answered then. Undefined: the code goes on. */
export function codeBeforeClosing(line: string, { marks }: Fence): string | undefined {
  const text = line.trimEnd()
  let start = text.length
  while (text[start - 1] === marks[0]) start--
  return text.length - start >= marks.length ? text.slice(0, start).trimEnd() : undefined
}
