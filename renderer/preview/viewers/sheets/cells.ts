/** What stands in single cells, and in which colours. */
import type { CellObject, WorkBook, WorkSheet } from '@e965/xlsx'
import { isWebAddress } from '../../../shell/openLink'
import type { ReadRuns, TextRun } from './richText'
import { colorOfNumber, DAYS_BEFORE_1904, formatNumber, writesDays } from '../office/formatNumber'

export interface Cell {
  column: number
  text: string
  /** The same in parts, where its letters don't all look alike. */
  runs?: TextRun[]
  /** Like "#3a6ea5". */
  fill?: string
  /** A figure or a date: it stands at the right. */
  isNumber?: boolean
  /** Of its letters, where the format of the number asks for one. */
  color?: string
  /** Its place among the looks of the workbook. */
  look?: number
  /** A web page, or "#" and a place in the workbook. */
  link?: string
}

/** Empty rows may be missing in the reader's list. */
export const rowsOf = (sheet?: WorkSheet): (CellObject[] | undefined)[] => Array.from(sheet?.['!data'] ?? [])

/** Its days are counted from there, not from 1900. */
export const isFrom1904 = (book: WorkBook): boolean => book.Workbook?.WBProps?.date1904 === true

/** @param fills by looks; undefined: the reader of tables knows them */
export const readRow = (
  row: CellObject[] = [],
  looks: number[] = [],
  fills?: readonly (string | undefined)[],
  readRuns?: ReadRuns,
): Cell[] =>
  [...row.entries()].flatMap(([column, cell]) => {
    const look = looks[column]
    if (!cell) return []
    const text = textOf(cell)
    const fill = fills ? fills[look ?? 0] : fillOf(cell)
    if (!text && !fill && !look) return []
    const color = colorByFormat(cell)
    const link = linkOf(cell)
    const runs = readRuns?.(cell)
    return [
      {
        column,
        text,
        // a format may add words of its own
        ...(runs?.map((run) => run.text).join('') === text && { runs }),
        ...(fill && { fill }),
        ...((cell.t === 'n' || cell.t === 'd') && { isNumber: true }),
        ...(color && { color }),
        ...(look && { look }),
        ...(link && text && { link }),
      },
    ]
  })

const fillOf = ({ s }: CellObject): string | undefined =>
  s?.patternType === 'solid' && s.fgColor?.rgb ? `#${String(s.fgColor.rgb).slice(-6)}` : undefined

function linkOf({ f = '', l }: CellObject): string | undefined {
  const target = l ? inLetters(l.Target) : /^HYPERLINK\("([^"]+)"/i.exec(f)?.[1]
  return target && (target.startsWith('#') || isWebAddress(target)) ? target : undefined
}

/** The reader leaves the letters of addresses in their bytes. */
function inLetters(target: string): string {
  const codes = Array.from(target, (letter) => letter.charCodeAt(0))
  if (codes.every((code) => code < 128) || codes.some((code) => code > 255)) return target
  return new TextDecoder().decode(Uint8Array.from(codes))
}

const colorByFormat = ({ t, v, z }: CellObject): string | undefined =>
  t === 'n' && typeof z === 'string' && z.includes('[') ? colorOfNumber(z, Number(v)) : undefined

export function textOf({ t, w, v, z = 'General' }: CellObject): string {
  if (w !== undefined) return w
  if (t === 'z' || v === undefined || v === null) return ''
  return typeof v === 'number' || typeof v === 'string' ? formatNumber(String(z), v) : String(v)
}

/**
 * Figures get the look that the file says, or else that of their country.
 * @param formats by looks; undefined: the reader of tables knows them
 * @param from1904 days are counted from there
 */
export function adoptFormats(
  rows: readonly (CellObject[] | undefined)[],
  looks: readonly (readonly number[] | undefined)[],
  formats: readonly (string | undefined)[],
  from1904: boolean,
): void {
  for (const [row, cells = []] of rows.entries())
    cells.forEach((cell, column) => {
      if (cell.t !== 'n' && cell.t !== 's') return
      cell.z = formats[looks[row]?.[column] ?? 0] ?? cell.z
      if (cell.z === undefined) return
      // the reader of tables has written it already, and misses many formats
      cell.w = undefined
      if (from1904 && cell.t === 'n' && writesDays(String(cell.z)))
        cell.w = textOf({ ...cell, v: Number(cell.v) + DAYS_BEFORE_1904 })
    })
}
