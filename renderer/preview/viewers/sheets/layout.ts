/** Where the rows and columns of a sheet lie, and which of them can be seen. */
import type { SheetDrawing } from './readDrawings'
import type { SheetArea, SheetInfo } from './workbook'

/** Cells are so much larger than in the file: our letters are. */
export const SCALE = 1.25
export const ROW_HEIGHT = 20 * SCALE

/** Of the column letters and row numbers, in pixels; the style sheet knows them, too. */
export const HEAD = { width: 44, height: 26 }

export interface CellPlace {
  row: number
  column: number
}

export interface SheetLayout {
  /** The place of each row's upper edge in pixels, and the end of the last. */
  tops: Float64Array
  lefts: Float64Array
}

function edges(count: number, sizeOf: (index: number) => number): Float64Array {
  const result = new Float64Array(count + 1)
  for (let index = 0; index < count; index++) result[index + 1] = result[index]! + sizeOf(index)
  return result
}

export function layOut({ rowCount, columnCount, widths, heights }: SheetInfo): SheetLayout {
  const special = new Map(heights)
  return {
    tops: edges(rowCount, (row) => special.get(row) ?? ROW_HEIGHT),
    lefts: edges(columnCount, (column) => widths[column]!),
  }
}

/** Where something lies that begins and ends inside of cells. */
export function placeOf({ from, to, width, height }: SheetDrawing, { lefts, tops }: SheetLayout) {
  const edge = (edges: Float64Array, index: number, offset: number): number =>
    Math.min((edges[index] ?? edges.at(-1)!) + offset * SCALE, edges[index + 1] ?? Infinity)
  const [left, top] = [edge(lefts, from.column, from.x), edge(tops, from.row, from.y)]
  return {
    left,
    top,
    width: to ? edge(lefts, to.column, to.x) - left : width * SCALE,
    height: to ? edge(tops, to.row, to.y) - top : height * SCALE,
  }
}

/** The last one that begins at or before the place. */
function indexAt(places: Float64Array, place: number): number {
  let [low, high] = [0, places.length - 1]
  while (low < high) {
    const middle = Math.ceil((low + high) / 2)
    if (places[middle]! <= place) low = middle
    else high = middle - 1
  }
  return low
}

/** The rows and columns in a part of the sheet, the last ones included. */
export function visibleArea(layout: SheetLayout, left: number, top: number, width: number, height: number): SheetArea {
  const [lastRow, lastColumn] = [layout.tops.length - 2, layout.lefts.length - 2]
  return {
    top: Math.min(indexAt(layout.tops, top), lastRow),
    bottom: Math.min(indexAt(layout.tops, top + height), lastRow),
    left: Math.min(indexAt(layout.lefts, left), lastColumn),
    right: Math.min(indexAt(layout.lefts, left + width), lastColumn),
  }
}

export const isWithin = (area: SheetArea, row: number, column: number): boolean =>
  row >= area.top && row <= area.bottom && column >= area.left && column <= area.right

export const doMeet = (one: SheetArea, other: SheetArea): boolean =>
  one.top <= other.bottom && one.bottom >= other.top && one.left <= other.right && one.right >= other.left

export const isSameArea = (one: SheetArea, other: SheetArea): boolean =>
  one.top === other.top && one.bottom === other.bottom && one.left === other.left && one.right === other.right

const around = (one: SheetArea, other: SheetArea): SheetArea => ({
  top: Math.min(one.top, other.top),
  bottom: Math.max(one.bottom, other.bottom),
  left: Math.min(one.left, other.left),
  right: Math.max(one.right, other.right),
})

/** From one cell to the other, whichever comes first. Merged ones belong to it whole. */
export function areaBetween(merges: readonly SheetArea[], one: CellPlace, other: CellPlace): SheetArea {
  const [first, last] = [one, other].map(({ row, column }) => ({ top: row, bottom: row, left: column, right: column }))
  let area = around(first!, last!)
  for (;;) {
    const wider = merges.filter((merge) => doMeet(merge, area)).reduce(around, area)
    if (isSameArea(wider, area)) return area
    area = wider
  }
}

/** "A" to "Z", then "AA". */
export function columnName(index: number): string {
  const letter = String.fromCharCode(65 + (index % 26))
  return index < 26 ? letter : columnName(Math.floor(index / 26) - 1) + letter
}

export function columnIndex(letters: string): number {
  let index = 0
  for (const letter of letters) index = index * 26 + letter.charCodeAt(0) - 64
  return index - 1
}

/** @param place like "'Half a year'!$B$2:$B$7"; parts may be missing */
export function readPlace(place: string): { sheet?: string; area?: SheetArea } {
  const [, quoted, bare, left, top, right = left, bottom = top] =
    /^(?:(?:'(.+)'|([^!]+))!)?(?:\$?([A-Z]+)\$?(\d+)(?::\$?([A-Z]+)\$?(\d+))?)?$/.exec(place) ?? []
  return {
    sheet: quoted?.replaceAll("''", "'") ?? bare,
    area:
      left === undefined
        ? undefined
        : { top: Number(top) - 1, bottom: Number(bottom) - 1, left: columnIndex(left), right: columnIndex(right!) },
  }
}
