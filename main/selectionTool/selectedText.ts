import { mainStore } from '../store/mainStore'

/** Whatever was done with the selected text, it is done. */
export const clearSelectedText = (): void => mainStore.set('select-text', '')
