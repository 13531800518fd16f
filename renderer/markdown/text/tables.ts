import type { MarkdownIt, StateBlock } from 'markdown-it'
import { changeBlockRule, lineAt, signAt } from './blockRules'
import { formulaAt } from './math'
import { findEnd, grows } from './openEnds'

/** Where the code or the formula ends that begins at this place of a row; the place itself if none does. */
function endOfWhole(row: string, at: number): number {
  if (row[at] !== '`') return at + (formulaAt(row, at)?.length ?? 0)
  const [marks] = /^`+/.exec(row.slice(at, at + 20)) ?? ['']
  const end = findEnd(row, marks, at + marks.length)
  return end < 0 ? at : end + marks.length
}

/** Code, or a formula that begins with a bar: in a row that is still coming its end may be missing. */
const BEGINS_WHOLE = /^(?:`|\$\||\\\()/

/**
 * @param keepsWhole bars within code and formulas don't cut
 * @param isHalf the row may go on
 */
function cutRow(row: string, keepsWhole: boolean, isHalf: boolean): string[] {
  const cells: string[] = []
  let [cell, start] = ['', 0]
  let [signEnd, barEnd] = [0, 0]
  for (let at = 0; at < row.length; at++) {
    const sign = row[at]
    if ((keepsWhole || isHalf) && at >= signEnd && (sign === '`' || sign === '$' || sign === '\\')) {
      signEnd = endOfWhole(row, at)
      if (signEnd === at && isHalf && BEGINS_WHOLE.test(row.slice(at, at + 2))) signEnd = barEnd = Infinity
      if (keepsWhole) barEnd = signEnd
    }
    if (sign !== '|') continue
    // a sign of programs; at both ends it is an empty cell
    if (keepsWhole && at > 0 && row[at + 1] === '|' && at + 2 < row.length) {
      at++
      continue
    }
    const isEscaped = row[at - 1] === '\\'
    if (!isEscaped && at < barEnd) continue
    cell += row.slice(start, isEscaped ? at - 1 : at)
    start = isEscaped ? at : at + 1
    if (isEscaped) continue
    cells.push(cell)
    cell = ''
  }
  cells.push(cell + row.slice(start))
  if (cells[0] === '') cells.shift()
  if (cells.at(-1) === '') cells.pop()
  return cells.map((text) => text.trim())
}

/** Formulas, code and "||" stay whole where the row would else have too many cells. */
function cellsOf(row: string, columns: number, isHalf = false): string[] {
  const cells = cutRow(row, false, isHalf)
  return cells.length > columns ? cutRow(row, true, isHalf) : cells
}

/** How each column is aligned, if the line under the headings tells it. */
function readAlignments(line: string): string[] | undefined {
  if (!/^[|:-][|:\-\s]+$/.test(line) || /^-\s/.test(line)) return undefined
  const columns = line.replace(/^\||\|$/g, '').split('|')
  const alignments = columns.map((column) => {
    const [, left, right] = /^(:?)-+(:?)$/.exec(column.trim()) ?? []
    if (left === undefined) return undefined
    return left && right ? 'center' : right ? 'right' : left ? 'left' : ''
  })
  return alignments.every((alignment) => alignment !== undefined) ? alignments : undefined
}

/** So many missing cells a table gets. What comes further down has its own only. */
const MOST_ADDED = 65_536

function table(state: StateBlock, start: number, end: number, silent: boolean): boolean {
  if (start + 2 > end || !'|:-'.includes(signAt(state, start + 1))) return false
  const indent = (line: number): number => state.sCount[line] ?? 0
  // right below the text of a point it ends the point
  const least = silent && state.parentType === 'paragraph' ? Math.min(state.blkIndent, indent(start)) : state.blkIndent
  const isInside = (line: number): boolean => indent(line) >= Math.max(least, 0) && indent(line) - least < 4
  if (!isInside(start) || !isInside(start + 1)) return false
  const alignments = readAlignments(lineAt(state, start + 1).trim())
  const heading = lineAt(state, start).trim()
  if (!alignments || !heading.includes('|')) return false
  const headings = cellsOf(heading, alignments.length)
  if (headings.length !== alignments.length) return false
  if (silent) return true

  const parent = state.parentType
  state.parentType = 'table'
  const others = state.md.block.ruler.getRules('blockquote')
  const rows: string[][] = []
  let line = start + 2
  for (; line < end; line++) {
    const row = lineAt(state, line).trim()
    if (!row || !isInside(line) || others.some((rule) => rule(state, line, end, true))) break
    rows.push(cellsOf(row, alignments.length, grows(state.env) && state.eMarks[line] === state.src.length))
  }
  const columns = rows.reduce((most, row) => Math.max(most, row.findLastIndex(Boolean) + 1), alignments.length)

  const open = (type: string, tag: string, map: [number, number]): void =>
    void (state.push(`${type}_open`, tag, 1).map = map)
  const close = (type: string, tag: string): void => void state.push(`${type}_close`, tag, -1)
  const writeRow = (cells: readonly string[], tag: 'th' | 'td', place: number, length: number): void => {
    open('tr', 'tr', [place, place + 1])
    for (let column = 0; column < length; column++) {
      const cell = state.push(`${tag}_open`, tag, 1)
      if (alignments[column]) cell.attrSet('style', `text-align:${alignments[column]}`)
      const text = state.push('inline', '', 0)
      text.content = cells[column] ?? ''
      text.children = []
      close(tag, tag)
    }
    close('tr', 'tr')
  }

  open('table', 'table', [start, line])
  open('thead', 'thead', [start, start + 1])
  writeRow(headings, 'th', start, columns)
  close('thead', 'thead')
  if (rows.length > 0) open('tbody', 'tbody', [start + 2, line])
  let added = 0
  for (const [index, row] of rows.entries()) {
    const length = row.findLastIndex(Boolean) + 1
    added += columns - length
    writeRow(row, 'td', start + 2 + index, added > MOST_ADDED ? length : columns)
  }
  if (rows.length > 0) close('tbody', 'tbody')
  close('table', 'table')
  state.parentType = parent
  state.line = line
  return true
}

/**
 * Tables as answers have them: a bar may belong to a formula, a row may have more cells than there are headings, and no
 * empty line sets them apart from the point above. A wide one scrolls inside its own box instead of widening the answer.
 */
export function tables(markdown: MarkdownIt): void {
  changeBlockRule(markdown, 'table', () => table)
  const { rules } = markdown.renderer
  rules.table_open = (tokens, index, options, _env, renderer) =>
    `<div class="table-scroll">${renderer.renderToken(tokens, index, options)}`
  rules.table_close = () => '</table></div>\n'
}
