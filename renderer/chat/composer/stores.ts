/** Small stores that the chat page and its composer share. */
import { fieldStore } from '../../shell/state/fieldStore'

/** The writing editor lies over the chat page. */
export const useVedrixStore = fieldStore('vedrix', false)
