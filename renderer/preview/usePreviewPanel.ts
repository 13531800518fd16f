/*
 * Ties the file preview to the title bar and the keyboard. Tabs and panel state go to the host as
 * one message, and its commands come back through `obey`. Commands and keys change the same stores
 * that the message is built from, so their effect is reported by the next render.
 */
import { useEffect, useEffectEvent, useLayoutEffect, useMemo } from 'react'
import type { WorkbenchPreviewCommand, WorkbenchPreviewState } from '../../shared/channels/workbench'
import { closePreviewTab, selectPreviewTab, useCurrentPreview, usePreviewTabs } from './controller'
import { useTaskHelperSidePanel } from './sidePanel'
import { useZoom } from './useWidths'
import { onPush, tell } from '../shell/host'
import { takeEscape } from '../shell/ui/floating/takeEscape'

const panel = useTaskHelperSidePanel

/**
 * Full width ends in both directions, so a panel that unfolds comes back at its normal width.
 */
const fold = (): void => panel.setState(({ collapsed }) => ({ collapsed: !collapsed, expanded: false }))

function obey({ fileId, action, tabId }: WorkbenchPreviewCommand): void {
  const { active, fileId: shown } = panel.getState()
  // A command carries the tab that was showing when it was sent. If another one shows by now, it
  // is dropped and can't hit the wrong file.
  if (!active || fileId !== shown) return
  if (action === 'activate-tab' && tabId) selectPreviewTab(tabId)
  if (action === 'close-tab' && tabId) closePreviewTab(tabId)
  if (action === 'close') closePreviewTab(fileId)
  if (action === 'collapse') panel.setState({ collapsed: true, expanded: false })
  if (action === 'expand') panel.setState({ collapsed: false })
  if (action === 'toggle-fullscreen') panel.setState(({ expanded }) => ({ expanded: !expanded, collapsed: false }))
}

/** The title bar draws the tabs and buttons of the preview: it gets every change and sends its commands back. */
export function useTitlebarMirror(open: boolean, width: number): void {
  const tabs = usePreviewTabs()
  const { fileName, fileType } = useCurrentPreview()
  const fileId = panel((state) => state.fileId)
  const collapsed = panel((state) => state.collapsed)
  const expanded = panel((state) => state.expanded)

  // Keeps one object while none of its parts change, so that the effect below doesn't send on
  // every render.
  const state = useMemo<WorkbenchPreviewState | null>(() => {
    if (!open) return null
    const named = tabs.map((tab) => ({ id: tab.tabId, fileName: tab.fileName, fileType: tab.fileType }))
    return { fileId, tabs: named, fileName, fileType, collapsed, expanded, width }
  }, [open, tabs, fileId, fileName, fileType, collapsed, expanded, width])

  // several layouts may lie behind one another: the one that shows files tells its width again, and gets the commands
  const zoom = useZoom()
  // Stays false while closed, so a new zoom resends the state just when the preview is open.
  const zoomOfFiles = open && zoom
  useLayoutEffect(() => tell('workbench:preview', state), [state, zoomOfFiles])
  // Stands apart with no dependencies: as the cleanup of the effect above, it would clear the
  // title bar before each update.
  useLayoutEffect(() => () => tell('workbench:preview', null), [])
  useEffect(() => (open ? onPush('workbench:preview-commanded', obey) : undefined), [open])
}

export function usePreviewKeys(open: boolean): void {
  const handleKeyDown = useEffectEvent((event: KeyboardEvent): void => {
    // Leaves alone the keys that another handler has dealt with or that an input method is
    // composing with.
    if (event.defaultPrevented || event.isComposing) return
    const { collapsed, expanded } = panel.getState()
    // With Shift held the key arrives as `B`, hence the lower case.
    if (event.key.toLowerCase() === 'b' && event.shiftKey && (event.ctrlKey || event.metaKey)) {
      event.preventDefault()
      fold()
    } else if (!collapsed && takeEscape(event)) {
      // Leaves one stage at a time: full width first, then the panel folds.
      if (expanded) panel.setState({ expanded: false })
      else fold()
    }
  })
  useEffect(() => {
    if (!open) return
    const listener = (event: KeyboardEvent): void => handleKeyDown(event)
    document.addEventListener('keydown', listener)
    return () => document.removeEventListener('keydown', listener)
  }, [open])
}
