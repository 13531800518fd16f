import { useRef, useState, type MouseEvent, type RefObject } from 'react'
import { selectedText } from '../selection/copySelection'

export interface SelectedPassage {
  text: string
  /** Place of the quote button in the answer, in pixels. */
  top: number
  left: number
}

const BUTTON_WIDTH = 66
const BUTTON_HEIGHT = 38
/** Line ends and empty lines have boxes too. */
const NARROWEST_LINE = 5
const RIGHT_BUTTON = 2

function placeOf(range: Range, box: HTMLElement, downwards: boolean): { top: number; left: number } | undefined {
  const lines = [...range.getClientRects()].filter(({ width }) => width >= NARROWEST_LINE)
  const [first, last] = [lines[0], lines.at(-1)]
  if (!first || !last) return undefined
  const origin = box.getBoundingClientRect()
  const [x, y] = downwards ? [last.right - BUTTON_WIDTH, last.bottom] : [first.left, first.top - BUTTON_HEIGHT]
  const left = Math.min(Math.max(x - origin.left, 0), Math.max(origin.width - BUTTON_WIDTH, 0))
  return { top: y - origin.top, left }
}

/** The passage of an answer that the user has selected with the mouse. */
export function useSelection(box: RefObject<HTMLElement | null>) {
  const [passage, setPassage] = useState<SelectedPassage>()
  const pressedAt = useRef(0)

  const handleMouseDown = ({ button, clientY, shiftKey }: MouseEvent): void => {
    pressedAt.current = clientY
    if (button === RIGHT_BUTTON || shiftKey) return // shift extends the selection
    window.getSelection()?.removeAllRanges()
    setPassage(undefined)
  }

  const handleMouseUp = ({ button, clientY }: MouseEvent): void => {
    if (button === RIGHT_BUTTON) return
    const selection = window.getSelection()
    // a blank in place of a line's end keeps numbers apart
    const text = selectedText()
      .trim()
      .replace(/\s*[\r\n]\s*/g, ' ')
    const range = selection?.rangeCount ? selection.getRangeAt(0) : undefined
    const place = text && range && box.current && placeOf(range, box.current, clientY > pressedAt.current)
    setPassage(text && place ? { text, ...place } : undefined)
  }

  return { passage, hide: () => setPassage(undefined), handleMouseDown, handleMouseUp }
}
