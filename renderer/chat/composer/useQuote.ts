import { useEffect, type RefObject } from 'react'
import { isLasting, openDraft } from '../../conversation'
import { useQuoteStore } from '../../markdown'

/** Time for the quote to appear, in ms. */
const QUOTE_DELAY = 50

/** A quoted passage goes with the next question. */
export function useQuote(input: RefObject<HTMLTextAreaElement | null>): void {
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>
    const takeQuote = (): void => {
      const { quoteContent: quote, setQuoteContent } = useQuoteStore.getState()
      if (!quote) return
      setQuoteContent('')
      const draft = openDraft()
      // a passage is quoted in a plain question
      if (!isLasting(draft.now.capability.buttonsName)) draft.choose('')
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
