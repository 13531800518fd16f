/*
 * Turns the scroll position and the size of the scroller into an area of cells, and renders heads,
 * rows, grid lines and drawings for that area alone. The table itself has the full size of the
 * sheet, so that the scrollbars are right, and what is in it gets its place from the layout's
 * running sums: lefts[n] is where column n begins, lefts[n + 1] where it ends, and the last entry
 * is the whole width. The area is unknown until the first measurement, so the first render draws
 * no cells. Sheet decides what is seen, and CellView draws one cell with its fill, words and link.
 */
import { type CSSProperties, useCallback, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { openLink } from '../../../shell/openLink'
import { type CellPlace, columnName, doMeet, HEAD, isSameArea, layOut, type SheetLayout, visibleArea } from './layout'
import css from './Sheet.module.css'
import { SheetDrawings } from './SheetDrawings'
import type { OpenWorkbook } from './useWorkbook'
import { type PlacedCell, placeCells, SIDES } from './placeCells'
import { useSelectedCells } from './useSelectedCells'
import type { SheetArea, SheetInfo } from './workbook'

interface SheetProps extends Pick<OpenWorkbook, 'rowAt' | 'copy' | 'looks'> {
  info: SheetInfo
  /**
   * Handed to rowAt and copy to tell which sheet is meant.
   */
  index: number
  /** The cell that is first to be seen. */
  start?: CellPlace
  /** @param place as "'Half a year'!B2" */
  onJump: (place: string) => void
}

/** Draws the cells on the screen, however many the sheet has. */
export function Sheet({ info, index, rowAt, copy, looks, start, onJump }: SheetProps) {
  const scroller = useRef<HTMLDivElement>(null)
  // A new info object means a new layout, which measures again and also scrolls back to the start,
  // if there is one. It should stay the same object while the sheet does.
  const layout = useMemo(() => layOut(info), [info])
  const [area, setArea] = useState<SheetArea>()
  const look = useCallback((): void => {
    const { scrollLeft, scrollTop, clientWidth, clientHeight } = scroller.current!
    const seen = visibleArea(layout, scrollLeft, scrollTop, clientWidth, clientHeight)
    // Keeping the old object lets React skip the render while scrolling stays within the same
    // cells.
    setArea((area) => (area && isSameArea(area, seen) ? area : seen))
  }, [layout])
  // An observer also calls back once when it begins to observe, which gives the first area, and a
  // new one after each change of the layout.
  useLayoutEffect(() => {
    const observer = new ResizeObserver(look)
    observer.observe(scroller.current!)
    return () => observer.disconnect()
  }, [look])
  // Cells lie behind the heads by their size, so scrolling by the bare sum puts the cell right
  // next to them. A column beyond the sheet goes to the left edge, a row beyond it to the end.
  useLayoutEffect(() => {
    if (start)
      scroller.current!.scrollTo(layout.lefts[start.column] ?? 0, layout.tops[start.row] ?? layout.tops.at(-1)!)
  }, [start, layout])

  const selected = useSelectedCells({ info, layout, scroller, read: (area) => copy(index, area) })
  // "#Sheet2!B2" jumps to "Sheet2!B2" within the workbook; other links are opened outside of the
  // sheet.
  const handleLink = (link: string): void => (link.startsWith('#') ? onJump(link.slice(1)) : openLink(link))

  const merges = area ? info.merges.filter((merge) => doMeet(merge, area)) : []
  // A merged cell is drawn in its top row, even when that one is above the screen: with rows 5 to
  // 20 seen and a merge from 3 to 8, row 3 is added. The set keeps a row from being drawn twice,
  // and order doesn't matter since each row has its own place.
  const rows = area ? new Set([...merges.map(({ top }) => top), ...range(area.top, area.bottom)]) : []
  // Without a tabIndex the element could not be focused, and would miss keys and copying. The aria
  // counts tell the size of the whole sheet, as only a part of it is in the page.
  return (
    <div
      ref={scroller}
      className={css.scroll}
      tabIndex={0}
      onScroll={look}
      onKeyDown={selected.handleKeyDown}
      onCopy={selected.handleCopy}
    >
      <span ref={selected.name} className="visually-hidden">
        {selected.area && nameOf(selected.area)}
      </span>
      <div
        role="table"
        aria-label={info.name}
        aria-rowcount={info.allRows}
        aria-colcount={info.columnCount}
        className={css.sheet}
        data-grid={info.hasGrid || undefined}
        data-selected={Boolean(selected.area) || undefined}
        onMouseDown={selected.handleMouseDown}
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
            {placeCells({
              cells: rowAt(index, row) ?? [],
              row,
              area: area!,
              merges,
              columnCount: info.columnCount,
              looks,
            }).map((placed) => (
              <CellView
                key={placed.cell.column}
                placed={placed}
                row={row}
                layout={layout}
                looks={looks}
                onLink={handleLink}
              />
            ))}
          </div>
        ))}
        {selected.area && (
          <div
            className={css.selected}
            style={{
              ...across(layout, selected.area.left, selected.area.right),
              ...down(layout, selected.area.top, selected.area.bottom),
            }}
          />
        )}
        {area && <SheetDrawings drawings={info.drawings} layout={layout} area={area} offset={HEAD} />}
      </div>
    </div>
  )
}

interface CellViewProps extends Pick<SheetProps, 'looks'> {
  /**
   * Its end and bottom are the last column and row that the cell covers, themselves included.
   */
  placed: PlacedCell
  row: number
  layout: SheetLayout
  onLink: (link: string) => void
}

function CellView({ placed: { cell, end, bottom, words }, row, layout, looks, onLink }: CellViewProps) {
  const { column, text, fill, isNumber, link } = cell
  // What remains in look is spread into the style, so anything that isn't CSS for the cell itself
  // has to be taken out here; standing belongs to the words inside.
  const { isCentredAcross: _, standing, ...look } = looks[cell.look ?? -1] ?? {}
  const color = cell.color ?? look.color ?? (fill && isDark(fill) ? '#fff' : undefined)
  const { lefts, tops } = layout
  // Hidden columns and rows have no size, so the sums before and after them are equal. A merged
  // cell vanishes only if all that it covers is hidden.
  if (lefts[end + 1] === lefts[column] || tops[bottom + 1] === tops[row]) return null // hidden
  // How far the words run over their neighbours. In column 2, with words up to column 4 and
  // columns of 60 pixels, after is 300 - 180 = 120.
  const [before, after] = words ? [lefts[column]! - lefts[words.from]!, lefts[words.to + 1]! - lefts[column + 1]!] : []
  // Breaks in the text count only if the look sets whiteSpace; otherwise they become spaces, and
  // the title keeps the text as it was.
  const isOnOneLine = !look.whiteSpace && text.includes('\n')
  const write = (part: string): string => (isOnOneLine ? part.replaceAll(/\r?\n/g, ' ') : part)
  const shown = cell.runs
    ? cell.runs.map((run, index) => (
        <span key={index} style={run.look}>
          {write(run.text)}
        </span>
      ))
    : write(text)
  const isWide = end > column || bottom > row
  // what is in front of its neighbours leaves them the lines that it has not drawn itself; two fills meet without one
  const edges = SIDES.map((side) => (look[side] || (fill && /Top|Left/.test(side)) ? 0 : 1))
  // Later entries win: color goes over that of the look, and a wide cell is cut at its own edges
  // even if its words would run on. Negative insets widen the cut, so an after of 120 shows 120
  // pixels more on the right. SIDES must run top, right, bottom, left, as inset() reads them.
  return (
    <div
      role="cell"
      aria-colindex={column + 1}
      className={css.cell}
      data-number={isNumber}
      data-wide={isWide || undefined}
      data-runs={Boolean(before || after) || undefined}
      style={{
        ...across(layout, column, end),
        height: tops[bottom + 1]! - tops[row]! + 1,
        background: fill,
        ...look,
        color,
        ...((before || after) && { clipPath: `inset(${edges[0]}px -${after}px ${edges[2]}px -${before}px)` }),
        ...(isWide && { clipPath: `inset(${edges.map((edge) => `${edge}px`).join(' ')})` }),
      }}
    >
      <span data-paper={words?.isOverPaper || undefined} title={isOnOneLine ? text : undefined} style={standing}>
        {link ? (
          <a
            href={link}
            onClick={(event) => {
              // Otherwise the browser would follow the href itself, besides what onLink does.
              event.preventDefault()
              onLink(link)
            }}
          >
            {shown}
          </a>
        ) : (
          shown
        )}
      </span>
    </div>
  )
}

/** Cells without a look of their own have the first one's letters. */
const baseOf = ([first]: OpenWorkbook['looks']): CSSProperties => ({
  fontFamily: first?.fontFamily,
  fontSize: first?.fontSize,
})

/** As "A1:C9". */
const nameOf = ({ top, bottom, left, right }: SheetArea): string =>
  `${columnName(left)}${top + 1}:${columnName(right)}${bottom + 1}`

/**
 * Both ends are included: 2 to 5 gives 2, 3, 4, 5. An end before the start gives an empty list.
 */
const range = (from: number, to: number): number[] => Array.from({ length: to - from + 1 }, (_, step) => from + step)

/** Neighbours share the line between them. */
const across = ({ lefts }: SheetLayout, from: number, to: number): CSSProperties => ({
  left: HEAD.width + lefts[from]! - 1,
  width: lefts[to + 1]! - lefts[from]! + 1,
})
/**
 * Has no pixel for a shared line, unlike across; CellView adds that one to its own height.
 */
const down = ({ tops }: SheetLayout, from: number, to: number): CSSProperties => ({
  top: HEAD.height + tops[from]!,
  height: tops[to + 1]! - tops[from]!,
})

/** Letters without a colour must be readable on their ground. */
function isDark(fill: string): boolean {
  // Expects "#rrggbb". Anything that can't be read becomes NaN, which is never below the limit and
  // so counts as light.
  const [red = 0, green = 0, blue = 0] = [1, 3, 5].map((at) => Number.parseInt(fill.slice(at, at + 2), 16))
  // Green weighs most, as it looks brightest: pure red comes to 76 and gets white letters, pure
  // green to 150 and doesn't.
  return 0.299 * red + 0.587 * green + 0.114 * blue < 140
}
