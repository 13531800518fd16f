interface WorkbenchFileTabsProps {
  /** The desk is on screen. */
  active: boolean
  tabId: number
  /** Told whether the file preview fills the window. */
  onExpandedChange: (expanded: boolean) => void
  /** Told the width that the strip takes at the right of the title bar. */
  onWidthChange: (width: number) => void
}

/** The tabs of the desk's file preview, above its panel. */
export function WorkbenchFileTabs(_props: WorkbenchFileTabsProps) {
  return null
}
