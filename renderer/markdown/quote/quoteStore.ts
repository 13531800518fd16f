import { fieldStore } from '../../shell/state/fieldStore'

/** The passage that the user has just marked for quoting. */
export const useQuoteStore = fieldStore('quoteContent', '')
