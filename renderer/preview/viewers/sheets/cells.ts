/** What stands in single cells, and in which colours. */
import { SSF, type CellObject, type WorkSheet } from '@e965/xlsx'

export interface Cell {
  column: number
  text: string
  /** Like "#3a6ea5". */
  fill?: string
  /** A figure or a date: it stands at the right. */
  isNumber?: boolean
  /** Of its letters, where the format of the number asks for one. */
  color?: string
  /** Its place among the looks of the workbook. */
  look?: number
}

/** Empty rows may be missing in the reader's list. */
export const rowsOf = (sheet?: WorkSheet): (CellObject[] | undefined)[] => Array.from(sheet?.['!data'] ?? [])

/** @param fills by looks; undefined: the reader of tables knows them */
export const readRow = (
  row: CellObject[] = [],
  looks: number[] = [],
  fills?: readonly (string | undefined)[],
): Cell[] =>
  [...row.entries()].flatMap(([column, cell]) => {
    const look = looks[column]
    if (!cell) return []
    const text = textOf(cell)
    const fill = fills ? fills[look ?? 0] : fillOf(cell)
    if (!text && !fill && !look) return []
    const color = colorByFormat(cell)
    return [
      {
        column,
        text,
        ...(fill && { fill }),
        ...((cell.t === 'n' || cell.t === 'd') && { isNumber: true }),
        ...(color && { color }),
        ...(look && { look }),
      },
    ]
  })

const fillOf = ({ s }: CellObject): string | undefined =>
  s?.patternType === 'solid' && s.fgColor?.rgb ? `#${String(s.fgColor.rgb).slice(-6)}` : undefined

/** Formats such as "0.00;[Red]-0.00" give figures below zero a colour of their own. */
function colorByFormat({ t, v, z }: CellObject): string | undefined {
  if (t !== 'n' || typeof z !== 'string' || !z.includes('[')) return undefined
  const [above = '', below = above, zero = above] = z.split(';')
  const format = Number(v) > 0 ? above : Number(v) < 0 ? below : zero
  return /\[(red|blue|green|magenta|cyan|yellow|white|black)\]/i.exec(format)?.[1]?.toLowerCase()
}

export function textOf({ w, v, z }: CellObject): string {
  if (w !== undefined) return w
  if (v === undefined || v === null) return ''
  try {
    // the reader gives up where a format holds such characters as they are
    return SSF.format(String(z).replaceAll(/(?<!")[¥￥€元年月日时分秒]+(?!")/g, '"$&"'), v)
  } catch {
    return String(v)
  }
}
