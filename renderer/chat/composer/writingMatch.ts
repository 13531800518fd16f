/** Choices of branded writing. */
import { fieldStore } from '../../shell/state/fieldStore'

/** They are being matched to the text in the composer. */
export const useGenerateConfigStore = fieldStore('generateConfig', false)
