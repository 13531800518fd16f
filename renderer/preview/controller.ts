/** The page's file previews. The panel beside the conversation follows: it opens with the first and closes with the last. */
import { create } from 'zustand'
import { hideTaskHelperSidePanel, showTaskHelperSidePanel } from './sidePanel'
import {
  closeAllTabs,
  closeTab,
  noPreviews,
  openTab,
  selectTab,
  type PreviewFile,
  type PreviewTabs,
} from './previewTabs'

const usePreviews = create<PreviewTabs>()(() => noPreviews)

/** @param reveal the user asked for the file: a folded panel unfolds */
function change(next: (state: PreviewTabs) => PreviewTabs, reveal = false): void {
  const before = usePreviews.getState().activeId
  usePreviews.setState(next)
  const after = usePreviews.getState().activeId
  if (after !== 0 && (reveal || after !== before)) showTaskHelperSidePanel(after)
  if (after === 0 && before !== 0) hideTaskHelperSidePanel()
}

export function openPreview(file: PreviewFile): void {
  change((state) => openTab(state, { ...file, ext: file.ext.toLowerCase() }), true)
}
export const selectPreviewTab = (tabId: number): void => change((state) => selectTab(state, tabId), true)
export const closePreviewTab = (tabId: number): void => change((state) => closeTab(state, tabId))
export const closeAllPreviews = (): void => change(closeAllTabs)

export const usePreviewTabs = () => usePreviews((state) => state.tabs)

export function useCurrentPreview() {
  const current = usePreviews((state) => state.tabs.find((tab) => tab.tabId === state.activeId))
  return { visible: current !== undefined, fileName: current?.fileName ?? '', fileType: current?.fileType ?? '' }
}

/** Pictures open in a viewer over the page and need no place beside the conversation. */
export const useNonImagePreviewVisible = (): boolean => usePreviews((state) => state.activeId !== 0)
