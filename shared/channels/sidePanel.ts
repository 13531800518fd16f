import type { TabResult } from './tabs'

export interface SidePanelRequests {
  'side-panel:toggle': () => TabResult
  'side-panel:visible': () => boolean | undefined
  'side-panel:width': (width: number) => TabResult
  'side-panel:show': () => void
  'side-panel:hide': () => TabResult
}
export interface SidePanelPushes {
  'side-panel:visibility': (visible: boolean) => void
  'side-panel:quote': (text: string) => void
  'splitter:resized': (position: unknown) => void
}
