/** The page's file previews. The panel beside the conversation follows: it opens with the first and closes with the last. */
import { create } from 'zustand'
import { popups } from '../shell/popups'
import { IMAGE_EXTS, isNarrowViewport, isPreviewableExt } from '../shell/utilities/fileKinds'
import { showPictures } from './pictures'
import { linkOf } from './previewIdentity'
import { saveArtifactFile } from './saveFile'
import { hideTaskHelperSidePanel, showTaskHelperSidePanel, useTaskHelperSidePanel } from './sidePanel'
import {
  closeAllTabs,
  closeTab,
  noPreviews,
  openTab,
  selectTab,
  type PreviewFile,
  type PreviewTabs,
} from './previewTabs'

/** Screens that can lie behind one another, each with files of its own. */
export type PreviewPlace = 'conversation' | 'space'

const usePreviews = create<PreviewTabs & { place: PreviewPlace }>()(() => ({ ...noPreviews, place: 'conversation' }))
/** The files of places that lie behind. */
const behind = new Map<PreviewPlace, PreviewTabs>()

/** Files open in this place from now on; those of the place before wait there for the user's return. */
export function bringPreviewsForward(place: PreviewPlace): void {
  const { place: before, tabs, activeId, lastId } = usePreviews.getState()
  if (place === before) return
  behind.set(before, { tabs, activeId, lastId })
  usePreviews.setState({ place })
  change(() => ({ ...(behind.get(place) ?? noPreviews), lastId }))
  behind.delete(place)
}

export const useIsPreviewPlace = (place: PreviewPlace): boolean => usePreviews((state) => state.place === place)

export function closePreviewsOf(place: PreviewPlace): void {
  if (usePreviews.getState().place === place) closeAllPreviews()
  else behind.delete(place)
}

/** @param reveal the user asked for the file: a folded panel unfolds */
function change(next: (state: PreviewTabs) => PreviewTabs, reveal = false): void {
  const before = usePreviews.getState().activeId
  usePreviews.setState(next)
  const after = usePreviews.getState().activeId
  if (after !== 0 && (reveal || after !== before)) showTaskHelperSidePanel(after)
  if (after === 0 && before !== 0) hideTaskHelperSidePanel()
}

/** Shows the file; what can't be shown is saved. Rejects with a text for the user when that fails. */
export async function openPreview(given: PreviewFile): Promise<void> {
  const file = { ...given, ext: given.ext.toLowerCase() }
  const { name, ext, imageItems = [], activeImageIndex } = file
  const link = linkOf(file)
  if (!link) return void popups.message.info('该文件暂不支持预览')
  const hasRoom = IMAGE_EXTS.includes(ext) || !isNarrowViewport()
  if (!hasRoom || !isPreviewableExt(ext)) return saveArtifactFile(link, name)
  if (imageItems.length === 0) return change((state) => openTab(state, file), true)
  useTaskHelperSidePanel.setState(({ active }) => ({ collapsed: active, expanded: false }))
  showPictures(imageItems, activeImageIndex)
}
export const selectPreviewTab = (tabId: number): void => change((state) => selectTab(state, tabId), true)
export const closePreviewTab = (tabId: number): void => change((state) => closeTab(state, tabId))
export const closeAllPreviews = (): void => change(closeAllTabs)

/** Tells a failure itself. */
export const openPreviewQuietly = (file: PreviewFile): Promise<void> =>
  openPreview(file).catch(() => void popups.message.error('文件预览失败'))

export const usePreviewTabs = () => usePreviews((state) => state.tabs)

export function useCurrentPreview() {
  const current = usePreviews((state) => state.tabs.find((tab) => tab.tabId === state.activeId))
  const { tabId = 0, fileName = '', fileType = '' } = current ?? {}
  return { visible: current !== undefined, tabId, fileName, fileType }
}

/** Pictures that belong together lie over the page and need no place beside the conversation. */
export const useNonImagePreviewVisible = (): boolean => usePreviews((state) => state.activeId !== 0)
