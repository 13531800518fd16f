import { create } from 'zustand'

interface SidePanelState {
  /** A file preview is open. */
  active: boolean
  collapsed: boolean
  /** The preview takes the whole width of the window. */
  expanded: boolean
  /** CSS pixels. */
  displayWidth: number
  /** Percent of the conversation's width that another panel beside it takes. */
  besideWidth: number
  /** The preview tab that is shown. */
  fileId: number
}

/** The panel beside a conversation that shows its files. */
export const useTaskHelperSidePanel = create<SidePanelState>()(() => ({
  active: false,
  collapsed: false,
  expanded: false,
  displayWidth: 460,
  besideWidth: 0,
  fileId: 0,
}))

export function showTaskHelperSidePanel(fileId: number): void {
  useTaskHelperSidePanel.setState(({ active, expanded }) => ({
    active: true,
    collapsed: false,
    expanded: active && expanded,
    fileId,
  }))
}

export function hideTaskHelperSidePanel(): void {
  useTaskHelperSidePanel.setState({ active: false, collapsed: false, expanded: false })
}
