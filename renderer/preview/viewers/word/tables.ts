/*
 * Turns the XML of a table into an HTML table, in steps, so that a long table can be built a piece
 * at a time. The table's style and its own properties are merged first, and the column widths are
 * settled from the grid or from the cells. Then the rows are walked from the top, with a column
 * counter that follows the grid rather than the number of cells. From its place in that grid a
 * cell gets the matching parts of the style, which decide its borders, its background and the look
 * of its text. Vertical merges join cells of several rows, so rows have to be handled in document
 * order.
 */
import type { Steps } from '../office/Turn'
import { childrenOf, descend, type XmlNode } from '../office/xml'
import { addUp, buildColumns } from './columns'
import { create, dress, type Surrounding, type TextBuilder } from './elements'
import { type ElementLook, lineOf, shadeOf } from './looks'
import {
  addProperties,
  attributeOf,
  isSet,
  type Look,
  type Properties,
  type TableStyle,
  twips,
  withProperties,
} from './properties'
import css from './word.module.css'

/**
 * Side margins that place the table. An alignment that isn't listed leaves the table at its
 * indent.
 */
const ALIGNS: Record<string, [left: string, right: string]> = {
  center: ['auto', 'auto'],
  right: ['auto', '0'],
  end: ['auto', '0'],
}
const DOWN: Record<string, string> = { center: 'middle', bottom: 'bottom' }
/** Of those with hyphens browsers would make two lines. */
const TELEPHONE = /^\+?[\d ()-]{7,20}$/

/**
 * Rows and columns count from 0. The column is that of the grid, so skipped columns and wider
 * cells before this one are counted too.
 */
interface CellPlace {
  row: number
  column: number
  rows: number
  columns: number
  /** How many columns it takes. */
  span: number
}

/** What the style of a table has for a cell, the strongest last. */
function partsFor(style: TableStyle, look: XmlNode | undefined, { row, column, rows, columns }: CellPlace) {
  // A hexadecimal sum of flags, used for what has no attribute of its own. "04A0" is 0x400 + 0x80
  // + 0x20: first row and first column are on, vertical bands are off.
  const bits = Number.parseInt(attributeOf(look) ?? '0', 16)
  const has = (name: string, bit: number): boolean => {
    const given = attributeOf(look, name)
    return given === undefined ? (bits & bit) !== 0 : /^(1|true|on)$/.test(given)
  }
  const [isFirstRow, isFirstColumn] = [has('firstRow', 0x20), has('firstColumn', 0x80)]
  // Bands begin after the special row or column. With a first row, row 0 becomes -1 and gets no
  // band, row 1 gets band1Horz and row 2 band2Horz.
  const [bodyRow, bodyColumn] = [row - (isFirstRow ? 1 : 0), column - (isFirstColumn ? 1 : 0)]
  // The order is the ranking: cells and texts apply the parts from first to last, and borders
  // search them from the end.
  const names = [
    'wholeTable',
    !has('noVBand', 0x400) && bodyColumn >= 0 && (bodyColumn % 2 ? 'band2Vert' : 'band1Vert'),
    !has('noHBand', 0x200) && bodyRow >= 0 && (bodyRow % 2 ? 'band2Horz' : 'band1Horz'),
    isFirstColumn && column === 0 && 'firstCol',
    has('lastColumn', 0x100) && column === columns - 1 && 'lastCol',
    isFirstRow && row === 0 && 'firstRow',
    has('lastRow', 0x40) && row === rows - 1 && 'lastRow',
  ]
  return names.flatMap((name) => (name && style.parts[name]) || [])
}

type Parts = ReturnType<typeof partsFor>
type Side = 'top' | 'right' | 'bottom' | 'left'

/** Lines of the cell itself are stronger than those of the style, and those than the table's. */
function bordersOf(own: XmlNode | undefined, parts: Parts, table: Properties, place: CellPlace): ElementLook {
  const { row, column, rows, columns, span } = place
  // A wide cell touches the right edge with its last column: at column 2 with a span of 2 it does
  // so in a table of 4.
  const isEdge = { top: row === 0, bottom: row === rows - 1, left: column === 0, right: column + span >= columns }
  // Reversed, as the search below stops at the first line it finds, so the strongest part has to
  // come first.
  const styled = parts.toReversed().flatMap((part) => [part.cell.tcBorders, part.row.tblBorders])
  const lineIn = (holders: (XmlNode | undefined)[], ...names: string[]): string | undefined => {
    for (const holder of holders)
      for (const name of names) {
        const line = lineOf(descend(holder, name))
        if (line) return line
      }
    return undefined
  }
  const border = (side: Side): string | undefined => {
    const names = [side, ...(side === 'left' ? ['start'] : side === 'right' ? ['end'] : [])]
    const inner = side === 'top' || side === 'bottom' ? 'insideH' : 'insideV'
    // The table's outer lines count only at its edges. Between cells its insideH or insideV is
    // taken instead.
    return (
      lineIn([descend(own, 'tcBorders')], ...names) ??
      lineIn(styled, ...names, inner) ??
      lineIn([table.tblBorders], ...(isEdge[side] ? names : [inner]))
    )
  }
  return {
    borderTop: border('top'),
    borderRight: border('right'),
    borderBottom: border('bottom'),
    borderLeft: border('left'),
  }
}

/**
 * Padding in the order of CSS: top, right, bottom, left. A side is looked up in the cell, then in
 * the table, and a given 0 counts as an answer.
 */
function insetsOf(own: XmlNode | undefined, table: Properties): string {
  const inset = (usual: number, ...sides: string[]): string => {
    for (const holder of [descend(own, 'tcMar'), table.tblCellMar])
      for (const side of sides) {
        const given = twips(descend(holder, side), 'w')
        if (given !== undefined) return `${given}px`
      }
    return `${usual}px`
  }
  return [inset(0, 'top'), inset(7, 'right', 'end'), inset(0, 'bottom'), inset(7, 'left', 'start')].join(' ')
}

/** Rows of a table or cells of a row, also those in fields of a form and with marks for other programs around them. */
const partsOf = (node: XmlNode, name: 'tr' | 'tc'): XmlNode[] =>
  node.children.flatMap((child) =>
    child.name === name ? child : /^(sdt|sdtContent|customXml)$/.test(child.name) ? partsOf(child, name) : [],
  )

/**
 * An empty cell over grid columns that a row leaves out, so that its other cells stay in their
 * columns.
 */
function gap(columns: number): HTMLElement[] {
  if (columns === 0) return []
  const cell = create('td') as HTMLTableCellElement
  cell.colSpan = columns
  return [cell]
}

/**
 * A span that is missing, 0 or not a number counts as 1.
 */
const spanOf = (cell: XmlNode): number => Number(attributeOf(descend(cell, 'tcPr', 'gridSpan'))) || 1
const countColumns = (rows: readonly XmlNode[][]): number =>
  rows.reduce(
    (most, cells) =>
      Math.max(
        most,
        cells.reduce((sum, cell) => sum + spanOf(cell), 0),
      ),
    0,
  )

/**
 * Offices write how wide the columns came out. Programs leave them all alike, or out, and only the cells say what is meant.
 * Zeros: nobody says it.
 */
function readWidths(table: XmlNode): number[] {
  const rows = partsOf(table, 'tr').map((row) => partsOf(row, 'tc'))
  const given = childrenOf(descend(table, 'tblGrid'), 'gridCol').map((column) => twips(column, 'w') ?? 0)
  const grid = given.length > 0 ? given : Array.from({ length: countColumns(rows) }, () => 0)
  // but for what was rounded
  if (grid.some((width) => Math.abs(width - grid[0]!) > 1)) return grid
  // The grid is even here, so the first row with a plain, positive width for every column replaces
  // it. For a grid of 100, 100, 100 a row of 50, 150, 100 wins; rows with spans or with widths in
  // other units are passed over.
  for (const cells of rows) {
    const widths = cells.map((cell) => {
      const own = descend(cell, 'tcPr', 'tcW')
      return spanOf(cell) > 1 || (attributeOf(own, 'type') ?? 'dxa') !== 'dxa' ? 0 : (twips(own, 'w') ?? 0)
    })
    if (widths.length === grid.length && widths.every((width) => width > 0)) return widths
  }
  return grid
}

export function* buildTable(node: XmlNode, builder: TextBuilder, around: Surrounding): Steps<HTMLElement> {
  const own = descend(node, 'tblPr')
  const style = builder.word.styles.table(attributeOf(descend(own, 'tblStyle')))
  const properties = withProperties(style.table, own)
  const widths = readWidths(node)
  const table = create('table', css.table)
  dress(table, shapeOf(properties, widths, around))
  if (attributeOf(properties.tblLayout, 'type') !== 'fixed') table.dataset.wished = ''
  table.append(buildColumns(widths))

  function* buildCell(cell: XmlNode, place: CellPlace): Steps<HTMLTableCellElement> {
    const element = create('td') as HTMLTableCellElement
    element.colSpan = place.span
    const ownCell = descend(cell, 'tcPr')
    const parts = partsFor(style, descend(own, 'tblLook'), place)
    // From weak to strong: the style's cell, its parts for this place, then the cell's own
    // properties.
    const full = withProperties(
      parts.reduce((all, part) => addProperties(all, part.cell), style.cell),
      ownCell,
    )
    dress(element, {
      ...bordersOf(ownCell, parts, properties, place),
      background: shadeOf(full.shd),
      verticalAlign: DOWN[attributeOf(full.vAlign) ?? ''] ?? 'top',
      padding: insetsOf(ownCell, properties),
      writingMode: attributeOf(full.textDirection)?.startsWith('tbRl') ? 'vertical-rl' : undefined,
    })
    const look = parts.reduce<Look>(
      (all, part) => ({
        letters: addProperties(all.letters, part.letters),
        paragraph: addProperties(all.paragraph, part.paragraph),
      }),
      style,
    )
    // Tables in the cell are thereby measured against the cell and not against the page.
    const blocks = yield* builder.buildInSteps(cell.children, { ...around, look, isInside: true })
    for (const block of blocks) if (TELEPHONE.test(block.textContent)) block.dataset.telephone = ''
    element.append(...blocks)
    return element
  }

  const body = create('tbody')
  const rows = partsOf(node, 'tr')
  /** The cells that go on below, by their columns. */
  const open = new Map<number, HTMLTableCellElement>()
  for (const [rowIndex, row] of rows.entries()) {
    const line = create('tr')
    const ownRow = descend(row, 'trPr')
    const height = twips(descend(ownRow, 'trHeight'), 'val')
    if (height) line.style.height = `${height}px`
    if (isSet(descend(ownRow, 'tblHeader'))) line.dataset.head = ''
    const skipped = (name: string): number => Number(attributeOf(descend(ownRow, name))) || 0
    // Starts behind the skipped columns, or merged cells would be looked up under the wrong
    // column.
    let column = skipped('gridBefore')
    line.append(...gap(column))
    for (const cell of partsOf(row, 'tc')) {
      const span = spanOf(cell)
      const merge = descend(cell, 'tcPr', 'vMerge')
      const above = open.get(column)
      // A merge without a value goes on from above: the cell there grows by a row and this one's
      // content isn't built. Three rows with "restart" and two such marks give one cell with a
      // rowSpan of 3. With nothing open above, the cell is built like others.
      if (merge && attributeOf(merge) !== 'restart' && above) above.rowSpan++
      else {
        const place = { row: rowIndex, column, rows: rows.length, columns: widths.length, span }
        const element = yield* buildCell(cell, place)
        line.append(element)
        // An unmerged cell closes what was open in its column, so a later mark can't reach past
        // it.
        if (merge) open.set(column, element)
        else open.delete(column)
      }
      // Also for cells that were merged away, as they still take up their columns.
      column += span
    }
    line.append(...gap(skipped('gridAfter')))
    body.append(line)
  }
  table.append(body)
  return table
}

function shapeOf(properties: Properties, widths: number[], { page, isInside }: Surrounding): ElementLook {
  const room = page.width - page.margin.left - page.margin.right
  const sum = addUp(widths)
  const isShare = attributeOf(properties.tblW, 'type') === 'pct'
  // fiftieths of a percent
  const share = isShare ? Number.parseFloat(attributeOf(properties.tblW, 'w') ?? '') / 50 : 0
  // On the page a table may be a tenth wider than the text: with 554 px of room, 700 becomes
  // 609.4. Inside a cell maxWidth limits it instead.
  const width = isInside ? sum : Math.min(sum, room * 1.1)
  const [left, right] = ALIGNS[attributeOf(properties.jc) ?? ''] ?? [`${twips(properties.tblInd, 'w') ?? 0}px`, '0']
  // If no width is known the sum is 0: the layout is left to the browser, and the table gets a
  // width only from a share.
  return {
    width: share ? `${share}%` : sum > 0 ? `${width}px` : undefined,
    maxWidth: isInside ? '100%' : undefined,
    tableLayout: sum > 0 ? 'fixed' : 'auto',
    marginLeft: left,
    marginRight: right,
  }
}
