/** Dialogs leave the page light, pictures darken it. */
export type Veil = 'dialog' | 'picture'

export interface WorkbenchTitlebarLayout {
  canvasWidth: number
  /** 0 while it is folded away. */
  sidebarWidth: number
  contentSurface: 'background' | 'surface'
  title: string
  /** What lies over the desk, if anything does. */
  veil?: Veil
  /** Another screen takes the place of the whole desk, and the title is that screen's. */
  covered?: boolean
}
export interface WorkbenchPreviewTab {
  id: number
  fileName: string
  fileType: string
}
export interface WorkbenchPreviewState {
  fileId: number
  tabs: WorkbenchPreviewTab[]
  fileName: string
  fileType: string
  collapsed: boolean
  expanded: boolean
  width: number
}
export interface WorkbenchPreviewCommand {
  fileId: number
  action: 'collapse' | 'expand' | 'toggle-fullscreen' | 'close' | 'activate-tab' | 'close-tab'
  tabId?: number
}
export interface TaskSearchRow {
  id: number | string
  title: string
}

/** Asked by the title bar; the host answers with what the active desk tab last sent. */
export interface WorkbenchRequests {
  'workbench:get-layout': () => WorkbenchTitlebarLayout | null
  'workbench:get-controls': () => boolean
  'workbench:get-preview': () => WorkbenchPreviewState | null
  'task-search:list': () => TaskSearchRow[]
  'task-search:open': (conversationId: number | string) => { success: boolean; error?: string }
  'task-search:close': () => void
}
export interface WorkbenchNotices {
  'workbench:layout': (layout: WorkbenchTitlebarLayout) => void
  'workbench:controls': (present: boolean) => void
  'workbench:sidebar': (collapsed: boolean) => void
  'workbench:preview': (state: WorkbenchPreviewState | null) => void
  'workbench:preview-command': (command: WorkbenchPreviewCommand) => void
  'workbench:toggle-sidebar': () => void
  'workbench:search-history': () => void
  /** The first answer to a request; later ones bring what has changed since. */
  'task-search:data': (answer: { id: string; rows: TaskSearchRow[] | null }) => void
}
export interface WorkbenchPushes {
  'workbench:layout-changed': (layout: WorkbenchTitlebarLayout | null) => void
  'workbench:controls-changed': (present: boolean) => void
  'workbench:sidebar-changed': (collapsed: boolean) => void
  'workbench:preview-changed': (state: WorkbenchPreviewState | null) => void
  'workbench:preview-commanded': (command: WorkbenchPreviewCommand) => void
  'workbench:sidebar-toggled': () => void
  'task-search:request': (requestId: string) => void
  'task-search:focus': () => void
  /** The conversations have changed since the window was told. */
  'task-search:rows': (rows: TaskSearchRow[]) => void
}
