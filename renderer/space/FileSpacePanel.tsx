import { NotThereYet } from '../shell/ui/NotThereYet'

interface FileSpacePanelProps {
  active: boolean
  /** Told the width of the navigation column, 0 while inactive. */
  onNavigationWidthChange: (width: number) => void
}

export function FileSpacePanel(_props: FileSpacePanelProps) {
  return <NotThereYet what="Ondrel空间" />
}
