/*
 * Shows a button at the selected passage and, on a click, stores its text for quoting and asks the
 * parent to hide it. A press elsewhere in the document also hides it, except a right press on the
 * selection.
 */
import { useAtomValue } from 'jotai'
import { useEffect, useEffectEvent, useRef } from 'react'
import { answerLoad } from '../../conversationList'
import { useQuoteStore } from './quoteStore'
import type { SelectedPassage } from './useSelection'

const RIGHT_BUTTON = 2

/**
 * Tests the one rectangle around the whole range, in viewport coordinates like the mouse's, so
 * blank space beside a short line counts as inside.
 */
const isInSelection = ({ clientX, clientY }: MouseEvent): boolean => {
  const selection = window.getSelection()
  if (!selection?.rangeCount) return false
  const { left, right, top, bottom } = selection.getRangeAt(0).getBoundingClientRect()
  return clientX >= left && clientX <= right && clientY >= top && clientY <= bottom
}

/** Floats at a selected passage and takes it into the next question. */
export function QuoteButton({ passage, onHide }: { passage: SelectedPassage; onHide: () => void }) {
  const button = useRef<HTMLButtonElement>(null)
  const isLoading = useAtomValue(answerLoad)

  const handlePress = useEffectEvent((event: MouseEvent) => {
    // Mousedown comes before click, so hiding here would remove the button before its click
    // arrives.
    if (event.target instanceof Node && button.current?.contains(event.target)) return
    if (event.button === RIGHT_BUTTON && isInSelection(event)) return // its menu is for the selection
    onHide()
  })
  useEffect(() => {
    const listener = (event: MouseEvent): void => handlePress(event)
    document.addEventListener('mousedown', listener)
    return () => document.removeEventListener('mousedown', listener)
  }, [])

  // Must stay below the hooks, which React needs in the same order on each render.
  if (isLoading) return null
  const handleClick = (): void => {
    useQuoteStore.getState().setQuoteContent(passage.text)
    onHide()
  }
  return (
    <button
      ref={button}
      type="button"
      className="quote-button"
      style={{ top: passage.top, left: passage.left }}
      onClick={handleClick}
    >
      <svg width="14" height="14" viewBox="0 0 14 14" fill="currentColor" aria-hidden="true">
        <path d="M1.5 11V7.5C1.5 4.7 3 3.2 5.5 2.6V4.3C4.3 4.7 3.7 5.5 3.7 6.5H6V11ZM8 11V7.5C8 4.7 9.5 3.2 12 2.6V4.3C10.8 4.7 10.2 5.5 10.2 6.5H12.5V11Z" />
      </svg>
      引用
    </button>
  )
}
