import { type CSSProperties, useCallback, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { columnName, doMeet, isWithin, layOut, type SheetLayout, visibleArea } from './layout'
import css from './Sheet.module.css'
import { SheetDrawings } from './SheetDrawings'
import type { OpenWorkbook } from './useWorkbook'
import type { Cell } from './cells'
import type { SheetArea, SheetInfo } from './workbook'

/** Of the column letters and row numbers, in pixels; the style sheet knows them, too. */
const HEAD = { width: 44, height: 26 }

interface SheetProps extends Pick<OpenWorkbook, 'rowAt' | 'looks'> {
  info: SheetInfo
  index: number
}

/** Draws the cells on the screen, however many the sheet has. */
export function Sheet({ info, index, rowAt, looks }: SheetProps) {
  const scroller = useRef<HTMLDivElement>(null)
  const layout = useMemo(() => layOut(info), [info])
  const [area, setArea] = useState<SheetArea>()
  const look = useCallback((): void => {
    const { scrollLeft, scrollTop, clientWidth, clientHeight } = scroller.current!
    const seen = visibleArea(layout, scrollLeft, scrollTop, clientWidth, clientHeight)
    setArea((area) => (area && isSameArea(area, seen) ? area : seen))
  }, [layout])
  useLayoutEffect(() => {
    const observer = new ResizeObserver(look)
    observer.observe(scroller.current!)
    return () => observer.disconnect()
  }, [look])

  const merges = area ? info.merges.filter((merge) => doMeet(merge, area)) : []
  const rows = area ? new Set([...merges.map(({ top }) => top), ...range(area.top, area.bottom)]) : []
  return (
    <div ref={scroller} className={css.scroll} tabIndex={0} onScroll={look}>
      <div
        role="table"
        aria-label={info.name}
        aria-rowcount={info.allRows}
        aria-colcount={info.columnCount}
        className={css.sheet}
        data-grid={info.hasGrid || undefined}
        style={{
          ...baseOf(looks),
          width: HEAD.width + layout.lefts.at(-1)!,
          height: HEAD.height + layout.tops.at(-1)!,
        }}
      >
        <div role="row" className={css.columns}>
          <div role="columnheader" aria-label="行号" className={css.corner} />
          {area &&
            range(area.left, area.right).map((column) => (
              <div key={column} role="columnheader" style={across(layout, column, column)}>
                {columnName(column)}
              </div>
            ))}
        </div>
        {area &&
          info.hasGrid &&
          range(area.left, area.right).map((column) => (
            <div key={column} className={css.line} style={{ left: HEAD.width + layout.lefts[column + 1]! - 1 }} />
          ))}
        {[...rows].map((row) => (
          <div key={row} role="row" aria-rowindex={row + 1} className={css.row} style={down(layout, row, row)}>
            <div role="rowheader">{row + 1}</div>
            {cellsOf(rowAt(index, row) ?? [], row, area!, merges, info.columnCount).map(({ cell, end, bottom }) => (
              <div
                key={cell.column}
                role="cell"
                aria-colindex={cell.column + 1}
                className={css.cell}
                data-number={cell.isNumber}
                data-wide={end > cell.column || bottom > row || undefined}
                style={{
                  ...across(layout, cell.column, end),
                  height: layout.tops[bottom + 1]! - layout.tops[row]! + 1,
                  ...(cell.fill && { background: cell.fill, color: isDark(cell.fill) ? '#fff' : undefined }),
                  ...(cell.look && looks[cell.look]),
                  ...(cell.color && { color: cell.color }),
                }}
              >
                <span>{cell.text}</span>
              </div>
            ))}
          </div>
        ))}
        {area && <SheetDrawings drawings={info.drawings} layout={layout} area={area} offset={HEAD} />}
      </div>
    </div>
  )
}

/** Cells without a look of their own have the first one's letters. */
const baseOf = ([first]: OpenWorkbook['looks']): CSSProperties => ({
  fontFamily: first?.fontFamily,
  fontSize: first?.fontSize,
})

const isSameArea = (one: SheetArea, other: SheetArea): boolean =>
  one.top === other.top && one.bottom === other.bottom && one.left === other.left && one.right === other.right

const range = (from: number, to: number): number[] => Array.from({ length: to - from + 1 }, (_, step) => from + step)

/** Neighbours share the line between them. */
const across = ({ lefts }: SheetLayout, from: number, to: number): CSSProperties => ({
  left: HEAD.width + lefts[from]! - 1,
  width: lefts[to + 1]! - lefts[from]! + 1,
})
const down = ({ tops }: SheetLayout, from: number, to: number): CSSProperties => ({
  top: HEAD.height + tops[from]!,
  height: tops[to + 1]! - tops[from]!,
})

interface PlacedCell {
  cell: Cell
  /** The last column and row over which it stretches. */
  end: number
  bottom: number
}

/** The cells of a row that can be seen. Long words run over empty neighbours. */
function cellsOf(cells: Cell[], row: number, area: SheetArea, merges: SheetArea[], columnCount: number): PlacedCell[] {
  return cells.flatMap((cell, position) => {
    const merge = merges.find((one) => isWithin(one, row, cell.column))
    if (merge) {
      const isFirst = merge.top === row && merge.left === cell.column
      return isFirst ? [{ cell, end: merge.right, bottom: merge.bottom }] : []
    }
    if (row < area.top) return []
    const next = cells[position + 1]?.column ?? columnCount
    const end = cell.isNumber || cell.fill ? cell.column : next - 1
    return cell.column <= area.right && end >= area.left ? [{ cell, end, bottom: row }] : []
  })
}

/** Letters without a colour must be readable on their ground. */
function isDark(fill: string): boolean {
  const [red = 0, green = 0, blue = 0] = [1, 3, 5].map((at) => Number.parseInt(fill.slice(at, at + 2), 16))
  return 0.299 * red + 0.587 * green + 0.114 * blue < 140
}
