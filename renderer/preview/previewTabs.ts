/** Which files are open for preview and which one shows. */
import type { PictureItem } from './pictures'
import { previewIdentity } from './previewIdentity'

export interface PreviewFile {
  /** Tells files apart that share name and address. */
  fileKey?: string
  name: string
  /** Lower case, without a dot. */
  ext: string
  previewUrl?: string
  downloadUrl?: string
  bytes?: number
  /** Pictures that belong together are shown over the page, beginning with the one at `activeImageIndex`. */
  imageItems?: readonly PictureItem[]
  activeImageIndex?: number
}

export interface PreviewTab {
  tabId: number
  fileName: string
  fileType: string
  file: PreviewFile
  /** How often the user has asked for it: each time it may have changed, or be reachable again. */
  openings: number
}

export interface PreviewTabs {
  tabs: readonly PreviewTab[]
  /** 0: nothing is open. */
  activeId: number
  lastId: number
}

export const noPreviews: PreviewTabs = { tabs: [], activeId: 0, lastId: 0 }

export function openTab(state: PreviewTabs, file: PreviewFile): PreviewTabs {
  const known = state.tabs.find((tab) => previewIdentity(tab.file) === previewIdentity(file))
  if (known) {
    const again = { ...known, file, openings: known.openings + 1 }
    return { ...state, tabs: state.tabs.map((tab) => (tab === known ? again : tab)), activeId: known.tabId }
  }
  const tabId = state.lastId + 1
  const tab = { tabId, fileName: file.name, fileType: file.ext, file, openings: 1 }
  return { tabs: [...state.tabs, tab], activeId: tabId, lastId: tabId }
}

export const selectTab = (state: PreviewTabs, tabId: number): PreviewTabs =>
  state.tabs.some((tab) => tab.tabId === tabId) ? { ...state, activeId: tabId } : state

/** The tab that moves into the closed one's place becomes active, else the last one. */
export function closeTab(state: PreviewTabs, tabId: number): PreviewTabs {
  const index = state.tabs.findIndex((tab) => tab.tabId === tabId)
  if (index < 0) return state
  const tabs = state.tabs.toSpliced(index, 1)
  if (state.activeId !== tabId) return { ...state, tabs }
  return { ...state, tabs, activeId: (tabs[index] ?? tabs.at(-1))?.tabId ?? 0 }
}

/** Tab numbers are never used again, so that a late command can't hit another file. */
export const closeAllTabs = (state: PreviewTabs): PreviewTabs => ({ ...noPreviews, lastId: state.lastId })
