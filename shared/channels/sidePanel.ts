import type { TabResult } from './tabs'

/** Of a text selected in a page, in characters: more than anybody quotes, and less than fills a question. */
export const LONGEST_QUOTE = 10_000

export interface SidePanelRequests {
  'side-panel:toggle': () => TabResult
  'side-panel:visible': () => boolean | undefined
  'side-panel:width': (width: number) => TabResult
  /** The panel's edge goes to where the pointer is. */
  'side-panel:drag-edge': (grip: number) => void
  'side-panel:show': () => void
  'side-panel:hide': () => TabResult
}
export interface SidePanelPushes {
  'side-panel:visibility': (visible: boolean) => void
  /** A text that is longer than `LONGEST_QUOTE` has more than comes here. */
  'side-panel:quote': (text: string) => void
  'splitter:resized': (position: unknown) => void
}
