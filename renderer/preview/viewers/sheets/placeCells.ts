/** Which cells of a row can be seen, and how far what stands in them reaches. */
import type { CellLook } from './cellLooks'
import type { Cell } from './cells'
import { isWithin } from './layout'
import type { SheetArea } from './workbook'

export interface PlacedCell {
  cell: Cell
  /** The last column and row over which it stretches. */
  end: number
  /**
   * Equal to the cell's own row unless the cell is merged.
   */
  bottom: number
  /** Long words run over empty cells, from this column to that one. */
  words?: { from: number; to: number; isOverPaper: boolean }
}

export const SIDES = ['borderTop', 'borderRight', 'borderBottom', 'borderLeft'] as const

interface Row {
  cells: Cell[]
  row: number
  area: SheetArea
  merges: SheetArea[]
  columnCount: number
  looks: readonly CellLook[]
}

/**
 * Expects the cells in the order of their columns. Each comes back at most once, and not at all
 * when nothing of it can be seen.
 */
export function placeCells({ cells: all, row, area, merges, columnCount, looks }: Row): PlacedCell[] {
  const inRow = merges.filter(({ top, bottom }) => top <= row && bottom >= row)
  // A cell within a merge is never empty here, even without text, so it stops the words of its
  // neighbours.
  const isEmpty = ({ text, column }: Cell): boolean => !text && !inRow.some((one) => isWithin(one, row, column))
  const isSeen = (from: number, to: number): boolean => from <= area.right && to >= area.left

  // words run over empty cells up to the next that has some: what lies farther away decides nothing
  const left = Math.min(area.left, ...inRow.map((one) => one.left))
  const right = Math.max(area.right, ...inRow.map((one) => one.right))
  // One cell with content is kept beyond each edge, since its words may reach into the area or
  // stop those that do. Without one, -1 becomes 0 and the row is kept from its start.
  const start = all.findLastIndex((one) => one.column < left && !isEmpty(one))
  const end = all.findIndex((one) => one.column > right && !isEmpty(one))
  const cells = all.slice(Math.max(0, start), end < 0 ? undefined : end + 1)

  return cells.flatMap((cell, position): PlacedCell[] => {
    const { column } = cell
    const merge = inRow.find((one) => isWithin(one, row, column))
    if (merge) {
      // The first cell stands for the whole merge, and the others it covers give nothing.
      const isFirst = merge.top === row && merge.left === column
      return isFirst ? [{ cell, end: merge.right, bottom: merge.bottom }] : []
    }
    // Rows above the area matter only for merges that reach down into it.
    if (row < area.top) return []
    const alone = { cell, end: column, bottom: row }
    const look = looks[cell.look ?? 0]
    if (!cell.text || cell.isNumber || look?.whiteSpace || look?.standing) return isSeen(column, column) ? [alone] : []

    // A merge stops words even if its cells are missing from the row.
    const nextMerge = Math.min(columnCount, ...inRow.filter(({ left }) => left > column).map(({ left }) => left))
    if (look?.isCentredAcross) {
      let end = column
      for (const next of cells.slice(position + 1)) {
        if (next.column !== end + 1 || next.look !== cell.look || !isEmpty(next)) break
        end++
      }
      return isSeen(column, end) ? [{ ...alone, end }] : []
    }
    const before = cells.slice(0, position).findLast((one) => !isEmpty(one))
    const after = cells.slice(position + 1).find((one) => !isEmpty(one))
    const from = (before?.column ?? -1) + 1
    // With words in column 3 and neighbours that have some in 1 and 6, the room is 2 to 5. Without
    // neighbours it is the whole row, up to a merge.
    const to = Math.min(after?.column ?? columnCount, nextMerge) - 1
    // A cell without a look counts as unpainted here: -1 finds none, whereas 0 would find the
    // first look.
    const isPainted = ({ fill, look: own = -1 }: Cell): boolean =>
      fill !== undefined || SIDES.some((side) => looks[own]?.[side])
    const isOverPaper = !cells.some((one) => one.column >= from && one.column <= to && isPainted(one))
    // The room decides, not the cell's own column: words may be seen while their cell is not.
    return isSeen(from, to) ? [{ ...alone, words: { from, to, isOverPaper } }] : []
  })
}
