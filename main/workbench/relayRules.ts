/** What the host takes from a desk page before it passes it on to the title bar. */
import type {
  WorkbenchPreviewCommand,
  WorkbenchPreviewState,
  WorkbenchPreviewTab,
  WorkbenchTitlebarLayout,
} from '../../shared/channels/workbench'

/**
 * All three limits are inclusive. A file name over the text limit spoils the whole state, while a
 * title is cut to it.
 */
const MAX_TABS = 200
const MAX_TEXT = 1_024
const MAX_WIDTH = 16_384

type Fields = Record<string, unknown>
/**
 * Arrays pass as well; they fail later, when the named fields turn out undefined.
 */
const isRecord = (value: unknown): value is Fields => typeof value === 'object' && value !== null
const isId = (value: unknown): value is number => Number.isSafeInteger(value) && (value as number) > 0
const isFileName = (value: unknown): value is string => typeof value === 'string' && value.length <= MAX_TEXT
/**
 * Without the `m` flag `$` matches only at the very end, so "docx" with a line break fails. An
 * empty type passes.
 */
const isFileType = (value: unknown): value is string => typeof value === 'string' && /^[a-z\d]{0,16}$/.test(value)
/**
 * NaN fails both comparisons. The limit holds before the zoom is applied, so a result may be
 * larger.
 */
const isWidth = (value: unknown): value is number => typeof value === 'number' && value >= 0 && value <= MAX_WIDTH

/**
 * Copies the three checked fields into a new object, so that nothing else on the sent tab travels
 * further.
 */
function readTab(value: unknown): WorkbenchPreviewTab | null {
  if (!isRecord(value)) return null
  const { id, fileName, fileType } = value
  return isId(id) && isFileName(fileName) && isFileType(fileType) ? { id, fileName, fileType } : null
}

/** The state in window pixels, or null when anything in it is invalid. */
export function readPreviewState(value: unknown, zoom: number): WorkbenchPreviewState | null {
  if (!isRecord(value) || !Array.isArray(value.tabs)) return null
  const { fileId, fileName, fileType, collapsed, expanded, width } = value
  if (!isId(fileId) || !isFileName(fileName) || !isFileType(fileType) || !isWidth(width)) return null
  if (typeof collapsed !== 'boolean' || typeof expanded !== 'boolean') return null
  // Stands before the tabs are read, so an overlong list is refused without going through it.
  if (value.tabs.length > MAX_TABS) return null
  const tabs = value.tabs.map(readTab).filter((tab) => tab !== null)
  const ids = new Set(tabs.map(({ id }) => id))
  // One comparison finds broken and repeated tabs, since both leave fewer ids than tabs sent: tab
  // 7 twice gives 1 against 2. An empty list fails too, as `fileId` is then in no tab.
  if (ids.size !== value.tabs.length || !ids.has(fileId)) return null
  return { fileId, tabs, fileName, fileType, collapsed, expanded: expanded && !collapsed, width: width * zoom }
}

export function readLayout(value: unknown, zoom: number): WorkbenchTitlebarLayout | null {
  if (!isRecord(value)) return null
  const { canvasWidth, sidebarWidth, contentSurface, title, veil, covered } = value
  // Only widths and surface can refuse a layout. An unfit `veil` or `covered` is left out below,
  // without a key of its own.
  if (
    !isWidth(canvasWidth) ||
    !isWidth(sidebarWidth) ||
    (contentSurface !== 'background' && contentSurface !== 'surface')
  )
    return null
  return {
    canvasWidth: canvasWidth * zoom,
    sidebarWidth: sidebarWidth * zoom,
    contentSurface,
    title: typeof title === 'string' ? title.slice(0, MAX_TEXT) : '',
    ...((veil === 'dialog' || veil === 'picture') && { veil }),
    ...(covered === true && { covered }),
  }
}

/**
 * `satisfies` rejects a name that is no action but doesn't notice a missing one: an action absent
 * here is refused at run time.
 */
const actions: readonly unknown[] = [
  'collapse',
  'expand',
  'toggle-fullscreen',
  'close',
  'activate-tab',
  'close-tab',
] satisfies Array<WorkbenchPreviewCommand['action']>
const isAction = (value: unknown): value is WorkbenchPreviewCommand['action'] => actions.includes(value)

/** The command when it fits what the desk page shows, else null. */
export function readPreviewCommand(value: unknown, state: WorkbenchPreviewState): WorkbenchPreviewCommand | null {
  if (!isRecord(value) || value.fileId !== state.fileId || !isAction(value.action)) return null
  const { fileId } = state
  const { action } = value
  if (action !== 'activate-tab' && action !== 'close-tab') return { fileId, action }
  // `tabId` needs no check of its own: it must strictly equal an id in the state, so the text "7"
  // finds nothing.
  const tab = state.tabs.find(({ id }) => id === value.tabId)
  return tab ? { fileId, action, tabId: tab.id } : null
}
