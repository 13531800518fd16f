/*
 * Lets the user select cells by dragging, by Shift and a press, or by keyboard, and copies them. A
 * press sets the start, and moves and scrolling stretch the area from there. Once dragging ends,
 * the browser's selection is put on the name and the cells are read ahead for the clipboard. From
 * then on changes of the browser's selection are followed, and can end or replace the area.
 */
import {
  type ClipboardEvent,
  type KeyboardEvent,
  type MouseEvent,
  type RefObject,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { copyFormats } from '../../../markdown'
import { popups } from '../../../shell/popups'
import { takeEscape } from '../../../shell/ui/floating/takeEscape'
import type { CopiedCells } from './copyCells'
import { areaBetween, type CellPlace, HEAD, isSameArea, isWithin, type SheetLayout, visibleArea } from './layout'
import type { SheetArea, SheetInfo } from './workbook'

interface SelectedCellsOptions {
  info: SheetInfo
  layout: SheetLayout
  scroller: RefObject<HTMLElement | null>
  read: (area: SheetArea) => Promise<CopiedCells | undefined>
}

interface ReadCells {
  area: SheetArea
  coming: Promise<CopiedCells | undefined>
  here?: CopiedCells
}

/**
 * Which cells are selected, for the browser knows only those on the screen. Within one cell it selects words, as everywhere.
 * While cells are selected, its own selection holds their `name`: so other selections end this one, and menus offer to copy.
 */
export function useSelectedCells({ info, layout, scroller, read }: SelectedCellsOptions) {
  // Undefined while no cells are selected as a whole, also when words within one cell are.
  const [area, setArea] = useState<SheetArea>()
  const [isDragging, setDragging] = useState(false)
  const name = useRef<HTMLSpanElement>(null)
  // Stays after the drag, so that a later press with Shift can stretch from the same cell.
  const start = useRef<{ place: CellPlace; cell: Element | undefined }>(undefined)
  const pointer = useRef({ x: 0, y: 0 })
  const readCells = useRef<ReadCells>(undefined)

  const placeAt = (x: number, y: number): CellPlace => {
    const { clientWidth, clientHeight, scrollLeft, scrollTop } = scroller.current!
    const { left, top } = scroller.current!.getBoundingClientRect()
    // The pointer is held between the heads and the far edge, then scrolling is added. With a head
    // 40 wide, 500 to be seen and 300 scrolled, a pointer at 700 counts as 499 and gives 499 - 40
    // + 300 = 759.
    const across = Math.min(Math.max(x - left, HEAD.width), clientWidth - 1) - HEAD.width + scrollLeft
    const down = Math.min(Math.max(y - top, HEAD.height), clientHeight - 1) - HEAD.height + scrollTop
    const found = visibleArea(layout, across, down, 0, 0)
    return { row: found.top, column: found.left }
  }

  const reachPointer = (): void => {
    const { x, y } = pointer.current
    const { place, cell } = start.current!
    const reached = areaBetween(info.merges, place, placeAt(x, y))
    // long words lie over other cells
    const isOne = (cell && cell === cellAt(x, y)) || isSameArea(reached, areaBetween(info.merges, place, place))
    // An equal area stays the same object: nothing is drawn anew, and readOnce, which compares by
    // identity, keeps its reading.
    setArea((area) => (isOne ? undefined : area && isSameArea(area, reached) ? area : reached))
  }
  const handleMove = useEffectEvent(reachPointer)
  useEffect(() => {
    if (!isDragging) return
    const listeners = new AbortController()
    const { signal } = listeners
    const follow = ({ clientX, clientY, buttons }: globalThis.MouseEvent): void => {
      pointer.current = { x: clientX, y: clientY }
      // a link may have been dragged away
      if (buttons & 1) handleMove()
      else setDragging(false)
    }
    window.addEventListener('mousemove', follow, { signal })
    window.addEventListener('mouseup', () => setDragging(false), { signal })
    // Scrolling moves other cells under a pointer that rests, so the area has to follow without a
    // mouse move.
    scroller.current!.addEventListener('scroll', () => handleMove(), { signal })
    return () => listeners.abort()
  }, [isDragging, scroller])

  /** Begun when they are selected: the clipboard can be filled at once then, while the user's press still allows it. */
  const readOnce = (area: SheetArea): ReadCells => {
    // One reading per area, shared by settle and handleCopy.
    if (readCells.current?.area === area) return readCells.current
    const reading: ReadCells = { area, coming: read(area) }
    void reading.coming.then((cells) => (reading.here = cells))
    return (readCells.current = reading)
  }
  const settle = useEffectEvent((area: SheetArea) => {
    document.getSelection()!.selectAllChildren(name.current!)
    readOnce(area)
  })
  const followBrowser = useEffectEvent(() => {
    const selection = document.getSelection()!
    // A selection in the name is the one settle has made, and must not end the area it stands for.
    if (name.current!.contains(selection.anchorNode)) return
    const places = placesIn(selection, scroller.current!)
    const [rows, columns] = [places.map(({ row }) => row), places.map(({ column }) => column)]
    // Without places these are infinite, but then they aren't used.
    const [first, last] = [Math.min, Math.max].map((pick) => ({ row: pick(...rows), column: pick(...columns) }))
    setArea(places.length > 1 ? areaBetween(info.merges, first!, last!) : undefined)
  })
  useLayoutEffect(() => {
    // Nothing is read and no selection followed during a drag, so only the area at its end is
    // fetched.
    if (isDragging) return
    if (area) settle(area)
    const follow = (): void => followBrowser()
    document.addEventListener('selectionchange', follow)
    return () => document.removeEventListener('selectionchange', follow)
  }, [area, isDragging])

  const handleMouseDown = (event: MouseEvent): void => {
    const { button, clientX: x, clientY: y, shiftKey, currentTarget } = event
    const target = event.target as Element
    const place = placeAt(x, y)
    if (button !== 0) {
      // the menu is for what is selected
      if (area && isWithin(area, place.row, place.column)) event.preventDefault()
      return
    }
    // pictures and text boxes lie over the cells
    if (target !== currentTarget && !target.closest('[role="row"]')) return
    if (target.closest('[role$="header"]')) return
    // With Shift the former start is kept, and the area reaches from there to the new place.
    if (!shiftKey || !start.current) start.current = { place, cell: cellAt(x, y) }
    pointer.current = { x, y }
    // A plain press reaches only its own cell, which clears the area before.
    reachPointer()
    setDragging(true)
  }
  const handleKeyDown = (event: KeyboardEvent): void => {
    // Removing the selection is enough: followBrowser then finds no cells and ends the area.
    if (area && takeEscape(event)) document.getSelection()!.removeAllRanges()
    if (!(event.ctrlKey || event.metaKey) || event.shiftKey || event.altKey || event.key.toLowerCase() !== 'a') return
    event.preventDefault()
    setArea({ top: 0, left: 0, bottom: info.rowCount - 1, right: info.columnCount - 1 })
  }
  const handleCopy = (event: ClipboardEvent): void => {
    if (!area) return
    event.preventDefault()
    const { coming, here } = readOnce(area)
    // The event's clipboard can be filled only while the event is handled, so cells still on their
    // way need another route.
    if (!here) return void copyLater(coming)
    for (const [type, text] of Object.entries(here)) event.clipboardData.setData(type, text)
  }
  return { area, name, handleMouseDown, handleKeyDown, handleCopy }
}

const cellAt = (x: number, y: number): Element | undefined =>
  document.elementFromPoint(x, y)?.closest('[role="cell"]') ?? undefined

/** Cells in which the browser has selected words: the keyboard can lead it from one into others. */
function placesIn(selection: Selection, sheet: Element): CellPlace[] {
  const begin = selection.anchorNode?.parentElement?.closest('[role="cell"]')
  if (!begin || !sheet.contains(begin) || !sheet.contains(selection.focusNode)) return []
  // Gives the cells in the order of the document. Empty ones are left out, for they hold no text
  // to cross.
  return [...sheet.querySelectorAll('[role="cell"]')]
    .filter((cell) => {
      // a selected line ends where the next cell begins, before its words
      let words: Node = cell
      while (words.firstChild) words = words.firstChild
      return words instanceof Text && selection.getRangeAt(0).intersectsNode(words)
    })
    .map((cell) => ({ row: Number(cell.parentElement!.ariaRowIndex) - 1, column: Number(cell.ariaColIndex) - 1 }))
}

async function copyLater(coming: Promise<CopiedCells | undefined>): Promise<void> {
  // With 0 the notice stays until it is ended, however long the cells take.
  const endNotice = popups.message.loading('正在复制…', 0)
  const cells = await coming
  endNotice()
  if (!cells) void popups.message.error('复制失败，请重试')
  // a press allows it for some seconds only
  else if (!copyFormats(cells)) void popups.message.info('单元格已准备好，请再复制一次')
}
