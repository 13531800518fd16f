/*
 * Draws search results as a listbox that scrolls as if the whole list were there, while only a
 * range of rows is in the page. A scroll stores the position in `view`, `rowsInView` turns it into
 * that range, and two spacers take the height of the rows left out. The choice and the opening
 * belong to the parent, which hears of them through callbacks.
 */
import { useLayoutEffect, useRef, useState } from 'react'
import type { TaskSearchRow } from '../../../shared/channels/workbench'
import { taskConversations } from '../../conversationList'
import { Icon } from '../../shell/ui/marks/Icon'
import css from './ResultList.module.css'
import { rowsInView } from './searchRows'

interface ResultListProps {
  results: TaskSearchRow[]
  active: number
  opening: boolean
  onPoint: (index: number) => void
  onOpen: (row: TaskSearchRow) => void
}

export const LIST_ID = 'task-search-results'
export const resultId = (index: number): string => `task-search-result-${index}`

/** A single letter may find thousands: only those on the screen are drawn. */
export function ResultList({ results, active, opening, onPoint, onOpen }: ResultListProps) {
  const list = useRef<HTMLDivElement>(null)
  // The room is a guess until the first scroll: 600 with rows of 40 draws 15 rows and 8 spare
  // ones.
  const [view, setView] = useState({ top: 0, room: 600 })
  /** Grows with the size of texts. */
  const [height, setHeight] = useState(40)
  const look = (): void => {
    if (list.current) setView({ top: list.current.scrollTop, room: list.current.clientHeight })
  }

  // Setting `scrollTop` causes a scroll event, and through it `look` draws the rows at the new
  // place.
  useLayoutEffect(() => {
    const element = list.current
    if (!element) return
    // An empty list has no button and a hidden one measures 0; both keep the former height, since
    // `rowsInView` divides by it.
    const drawn = element.querySelector('button')?.offsetHeight
    if (drawn) setHeight(drawn)
    // With rows of 40 in a room of 400, row 20 spans 800 to 840, so a list at 0 scrolls to 440.
    const top = active * height
    if (top < element.scrollTop) element.scrollTop = top
    else if (top + height > element.scrollTop + element.clientHeight)
      element.scrollTop = top + height - element.clientHeight
  }, [active, results, height])

  const [from, to] = rowsInView(results.length, height, view.top, view.room)
  return (
    <div
      ref={list}
      id={LIST_ID}
      className={css.list}
      role="listbox"
      aria-label="搜索结果"
      aria-busy={opening}
      hidden={results.length === 0}
      tabIndex={-1}
      onScroll={look}
    >
      <div style={{ height: from * height }} />
      {results.slice(from, to).map((row, offset) => {
        // The id, the position told to screen readers and the callbacks need the place in the
        // whole list, not among the drawn rows.
        const index = from + offset
        return (
          <button
            key={row.id}
            id={resultId(index)}
            type="button"
            role="option"
            aria-selected={index === active}
            aria-setsize={results.length}
            aria-posinset={index + 1}
            disabled={opening}
            onPointerMove={() => onPoint(index)}
            onFocus={() => onPoint(index)}
            onClick={() => onOpen(row)}
          >
            <Icon name={taskConversations.has(row.id) ? 'work' : 'chat'} size={16} />
            <span>{row.title}</span>
            <kbd>↵</kbd>
          </button>
        )
      })}
      <div style={{ height: (results.length - to) * height }} />
    </div>
  )
}
