/*
 * Turns the XML of a table into column widths and rows of cells ready to draw. `readTable` goes
 * row by row, yields before each cell so that its driver can pause, and stops once the rows read
 * so far must reach below the slide. For a cell, `partsFor` picks the parts of the table style
 * that apply; a border or fill that the cell names itself goes before theirs. The text comes from
 * `readText`, is cut to what may show, and then feeds the estimate of where the next row begins.
 */
import { readColor } from '../office/colors'
import { type Fill, type Line, pixels, readFill, readLine } from '../office/fills'
import type { Steps } from '../office/Turn'
import { childrenOf, descend, type XmlNode } from '../office/xml'
import type { ShapeSource, SlideSurroundings } from './deck'
import { knownTableStyle } from './knownTableStyle'
import { readText, type SlideText } from './readText'
import { cutToSight, leastHeight } from './sight'

type Side = 'top' | 'right' | 'bottom' | 'left'

interface SlideCell {
  text?: SlideText
  fill?: Fill
  lines: Partial<Record<Side, Line>>
  columns: number
  rows: number
  isBold: boolean
}

export interface SlideTable {
  /** In pixels. */
  widths: number[]
  rows: { height: number; cells: SlideCell[] }[]
}

const SIDES: Record<Side, [own: string, styled: string]> = {
  top: ['lnT', 'top'],
  right: ['lnR', 'right'],
  bottom: ['lnB', 'bottom'],
  left: ['lnL', 'left'],
}

/** In pixels. */
const LEAST_ROW = 4

/** @param top where it begins on the slide: rows below that aren't read */
export function* readTable(
  table: XmlNode,
  { tableStyles, textStyle, size }: ShapeSource,
  around: SlideSurroundings,
  top: number,
): Steps<SlideTable> {
  const properties = descend(table, 'tblPr')
  const id = descend(properties, 'tableStyleId')?.text
  // A style that the presentation carries itself wins over the known one of the same id.
  const style = tableStyles?.children.find(({ attributes }) => attributes.styleId === id) ?? knownTableStyle(id)
  const has = (name: string): boolean => /^(1|true)$/.test(properties?.attributes[name] ?? '')
  const rows = childrenOf(table, 'tr')

  const widths = childrenOf(descend(table, 'tblGrid'), 'gridCol').map(({ attributes }) => pixels(attributes.w))

  /** The parts of the style that hold for a cell, the strongest first. */
  const partsFor = (row: number, column: number): XmlNode[] => {
    // Bands are counted from behind the header. With `firstRow` on, row 0 gives -1 and has no
    // band, row 1 gives 0 and takes band1H, row 2 gives 1 and takes band2H.
    const body = row - (has('firstRow') ? 1 : 0)
    const side = column - (has('firstCol') ? 1 : 0)
    const names = [
      has('firstRow') && row === 0 && 'firstRow',
      has('lastRow') && row === rows.length - 1 && 'lastRow',
      has('firstCol') && column === 0 && 'firstCol',
      has('lastCol') && column === widths.length - 1 && 'lastCol',
      has('bandRow') && body >= 0 && (body % 2 ? 'band2H' : 'band1H'),
      has('bandCol') && side >= 0 && (side % 2 ? 'band2V' : 'band1V'),
      'wholeTbl',
    ]
    return names.flatMap((name) => (name && descend(style, name)) || [])
  }

  const widthAt = (column: number, count: number): number =>
    widths.slice(column, column + count).reduce((sum, one) => sum + one, 0)

  function* readCell(cell: XmlNode, row: number, column: number): Steps<SlideCell> {
    const { gridSpan, rowSpan } = cell.attributes
    const own = descend(cell, 'tcPr')
    const parts = partsFor(row, column)
    const styled = parts.map((part) => descend(part, 'tcStyle'))
    const texts = parts.map((part) => descend(part, 'tcTxStyle'))
    const color = texts.map((part) => readColor(part, around.theme)).find((one) => one)
    const lines = Object.entries(SIDES).map(([side, [ownName, name]]) => {
      const ownLine = descend(own, ownName)
      // The style names edges between cells separately: the top of any row but the first is
      // `insideH`, the left of any column but the first is `insideV`.
      const inner = side === 'top' && row > 0 ? 'insideH' : side === 'left' && column > 0 ? 'insideV' : name
      const given = styled.map((part) => descend(part, 'tcBdr', inner, 'ln')).find((one) => one)
      return [side, readLine(ownLine ?? given, around)]
    })
    // cells name the insets of their text in their own way
    const { marL, marR, marT, marB, anchor } = own?.attributes ?? {}
    // The margins of the cell are put as a `bodyPr`, so `readText` can treat them like inherited
    // properties. Those the cell lacks are left out and get its usual insets.
    const body: XmlNode = {
      name: 'bodyPr',
      text: '',
      children: [],
      attributes: clean({ lIns: marL, rIns: marR, tIns: marT, bIns: marB, anchor }),
    }
    const text = yield* readText(descend(cell, 'txBody'), { levels: [textStyle], bodies: [body], color }, around)
    const columns = Number(gridSpan) || 1
    return {
      // a cell is as high as its text, which begins at its top
      text: text && size && cutToSight(text, { width: widthAt(column, columns), height: 2 * size.height }, 'start'),
      fill: readFill(own, around) ?? styled.map((part) => readFill(descend(part, 'fill'), around)).find((one) => one),
      lines: Object.fromEntries(lines) as SlideCell['lines'],
      columns,
      rows: Number(rowSpan) || 1,
      isBold: texts.some((part) => part?.attributes.b === 'on'),
    }
  }

  const read: SlideTable['rows'] = []
  let bottom = top
  for (const [index, row] of rows.entries()) {
    // `bottom` is the least possible start of this row. On a slide 540 high, a table from 500 with
    // rows of 20 has its rows at 500, 520 and 540 read; the one at 560 ends the loop.
    if (size && bottom > size.height) break
    const height = pixels(row.attributes.h)
    // Even a row of height 0 moves `bottom` on, so a table of countless flat rows still comes to
    // an end.
    let least = Math.max(height, LEAST_ROW)
    const cells: SlideCell[] = []
    for (const [column, node] of childrenOf(row, 'tc').entries()) {
      yield
      const { hMerge, vMerge } = node.attributes
      // Cells covered by a merged neighbour are dropped but keep their place in the count, so
      // `column` still points at the right width for the cells after them.
      if (hMerge === '1' || vMerge === '1') continue
      const cell = yield* readCell(node, index, column)
      cells.push(cell)
      // a row is as high as its highest text
      if (cell.text && cell.rows === 1) least = Math.max(least, leastHeight(cell.text, widthAt(column, cell.columns)))
    }
    bottom += least
    // The height given in the file is passed on, not the estimate, which only serves to find the
    // end.
    read.push({ height, cells })
  }
  return { widths, rows: read }
}

const clean = (values: Record<string, string | undefined>): Record<string, string> =>
  Object.fromEntries(Object.entries(values).filter((entry): entry is [string, string] => entry[1] !== undefined))
