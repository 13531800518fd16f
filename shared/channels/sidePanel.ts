import type { TabResult } from './tabs'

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
  'side-panel:quote': (text: string) => void
  'splitter:resized': (position: unknown) => void
}
