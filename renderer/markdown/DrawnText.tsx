/*
 * Gives useDrawing a div to fill and handles what happens inside it. React renders no children
 * there, so clicks, keys, errors and mouse selection are caught on the div itself. useSelection
 * watches the same div and yields the passage that the quote button gets.
 */
import { useRef, type MouseEvent } from 'react'
import { handleAnswerClick, handleAnswerError, handleAnswerKey } from './answerClicks'
import { useDrawing } from './drawing/useDrawing'
import { QuoteButton } from './quote/QuoteButton'
import { useSelection } from './quote/useSelection'
import { useCopying } from './selection/copySelection'
import type { TextRules } from './text/rules'
import './answer.css'
import './plugins.css'

interface DrawnTextProps {
  text: string
  complete: boolean
  /** A new object draws anew. */
  rules: TextRules
  className: string
  canQuote: boolean
  onClick?: (event: MouseEvent<HTMLElement>) => void
  onDrawn?: (html: string) => void
}

/** An element whose content the drawing owns, with what a user can do in it. */
export function DrawnText({ text, complete, rules, className, canQuote, onClick, onDrawn }: DrawnTextProps) {
  const box = useRef<HTMLDivElement>(null)
  const { passage, hide, handleMouseDown, handleMouseUp } = useSelection(box)
  useDrawing(box, text, complete, { rules, onDrawn })
  useCopying()

  // The answer's own handling runs first, then the caller's, at every click.
  const handleClick = (event: MouseEvent<HTMLElement>): void => {
    handleAnswerClick(event)
    onClick?.(event)
  }
  // Load errors don't bubble, so they are caught in the capture phase. The quote button stands
  // beside the div, outside the content that the drawing owns.
  return (
    <>
      <div
        ref={box}
        className={className}
        onClick={handleClick}
        onKeyDown={handleAnswerKey}
        onErrorCapture={handleAnswerError}
        onMouseDown={handleMouseDown}
        onMouseUp={handleMouseUp}
      />
      {passage && canQuote && <QuoteButton passage={passage} onHide={hide} />}
    </>
  )
}
