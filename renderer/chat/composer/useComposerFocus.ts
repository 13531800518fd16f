import { useEffect, useRef, type RefObject } from 'react'
import { useQuoteStore } from '../../markdown'
import { takeFocus } from '../../shell/utilities'
import { leaveCapability } from './capability/leaveCapability'

/** Time for the quote to appear, in ms. */
const QUOTE_DELAY = 50

/** The next question can be typed as soon as the answer has ended or a passage was quoted. */
export function useComposerFocus(input: RefObject<HTMLTextAreaElement | null>, isAnswering: boolean): void {
  const wasAnswering = useRef(isAnswering)
  useEffect(() => {
    const hasEnded = wasAnswering.current && !isAnswering
    wasAnswering.current = isAnswering
    if (hasEnded && input.current) takeFocus(input.current)
  }, [input, isAnswering])

  const quote = useQuoteStore((store) => store.quoteContent)
  useEffect(() => {
    if (!quote) return
    leaveCapability() // a passage is quoted in a plain question
    const timer = setTimeout(() => input.current?.focus(), QUOTE_DELAY)
    return () => clearTimeout(timer)
  }, [input, quote])
}
