/** Small stores that the chat page and its composer share. */
import type { TemplateNode } from '../welcome/writingForm'
import { fieldStore } from '../../shell/state/fieldStore'

/** The writing editor lies over the chat page. */
export const useVedrixStore = fieldStore('vedrix', false)
/** The chosen writing form, for the writing command editor. */
export const useTextNodesStore = fieldStore('textNodes', [] as TemplateNode[])
