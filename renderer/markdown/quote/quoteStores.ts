import { fieldStore } from '../../shell/state/fieldStore'

/** The passage that the user has just marked for quoting. */
export const useQuoteStore = fieldStore('quoteContent', '')
/** The quote that goes with the next question. */
export const useSendQuoteStore = fieldStore('sendQuote', '')
