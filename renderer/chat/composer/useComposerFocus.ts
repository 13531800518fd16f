import { useEffect, useRef, type RefObject } from 'react'
import { openDraft } from '../../conversation'
import { useQuoteStore } from '../../markdown'
import { takeFocus } from '../../shell/utilities'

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

  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>
    const takeQuote = (): void => {
      const { quoteContent: quote, setQuoteContent } = useQuoteStore.getState()
      if (!quote) return
      setQuoteContent('')
      const draft = openDraft()
      draft.choose('') // a passage is quoted in a plain question
      draft.change({ quote })
      timer = setTimeout(() => input.current?.focus(), QUOTE_DELAY)
    }
    takeQuote()
    const end = useQuoteStore.subscribe(takeQuote)
    return () => {
      end()
      clearTimeout(timer)
    }
  }, [input])
}
