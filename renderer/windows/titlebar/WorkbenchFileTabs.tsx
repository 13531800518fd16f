/*
 * Mirrors the file preview's state from the host and draws it as a strip of tabs and buttons. Data
 * goes one way: a host push lands in `usePreview`, and a render follows. Clicks and keys change
 * nothing here; they go to the host as commands, and the strip moves when the host pushes its new
 * state. Meanwhile the expanded flag and the taken width are reported to the parent, and taken
 * back on unmount.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import type { WorkbenchPreviewCommand, WorkbenchPreviewState } from '../../../shared/channels/workbench'
import { ask, onPush, tell } from '../../shell/host'
import { FileTabList } from './FileTabList'
import { mirrorHost } from './mirrorHost'
import { previewActionOf } from './previewKeys'
import { TitleButton } from './TitleButton'
import css from './WorkbenchFileTabs.module.css'

interface WorkbenchFileTabsProps {
  /** The desk is on screen. */
  active: boolean
  tabId: number
  /** Told whether the file preview fills the window. */
  onExpandedChange: (expanded: boolean) => void
  /** Told the width that the strip takes at the right of the title bar. */
  onWidthChange: (width: number) => void
}

/** The tabs and buttons of the desk's file preview, above its panel. */
export function WorkbenchFileTabs({ active, tabId, ...reports }: WorkbenchFileTabsProps) {
  // another tab has other files: nothing of the last one's may stay
  return active && <FileTabs key={tabId} {...reports} />
}

function usePreview(): WorkbenchPreviewState | null {
  const [preview, setPreview] = useState<WorkbenchPreviewState | null>(null)
  useEffect(
    () =>
      mirrorHost(
        (take) => onPush('workbench:preview-changed', take),
        () => ask('workbench:get-preview'),
        setPreview,
      ),
    [],
  )
  return preview
}

type FileTabsProps = Omit<WorkbenchFileTabsProps, 'active' | 'tabId'>

function FileTabs({ onExpandedChange, onWidthChange }: FileTabsProps) {
  const preview = usePreview()
  const isExpanded = preview?.expanded ?? false
  // Counts as 0 while the state is unknown or the preview is collapsed, even though the collapsed
  // form still draws its reopen button.
  const width = preview && !preview.collapsed ? preview.width : 0

  // An effect event sees the newest callbacks, so a parent that passes new functions at each
  // render doesn't cause another report.
  const report = useEffectEvent((expanded: boolean, taken: number) => {
    onExpandedChange(expanded)
    onWidthChange(taken)
  })
  useEffect(() => report(isExpanded, width), [isExpanded, width])
  // Runs on unmount only. Without it the parent would keep the last width and expanded flag after
  // the desk has left the screen.
  useEffect(() => () => report(false, 0), [])

  // `tabId` is the id that `FileTabList` hands over, not the prop that keys this component. Until
  // a first state has come there is no `fileId` to address, so nothing is sent.
  const send = (action: WorkbenchPreviewCommand['action'], tabId?: number): void => {
    if (preview) tell('workbench:preview-command', { fileId: preview.fileId, action, tabId })
  }
  const handleKeyDown = useEffectEvent((event: KeyboardEvent): void => {
    // A key that another handler has used, or that belongs to an input method's composition, is
    // left alone. In those cases the value is falsy, and the browser's default stays in force.
    const action = preview && !event.defaultPrevented && !event.isComposing && previewActionOf(event, preview)
    if (!action) return
    event.preventDefault()
    send(action)
  })
  useEffect(() => {
    // The listener is attached once, yet `handleKeyDown` reads the preview of the latest render,
    // so Escape follows the current expanded state.
    const listener = (event: KeyboardEvent): void => handleKeyDown(event)
    document.addEventListener('keydown', listener)
    return () => document.removeEventListener('keydown', listener)
  }, [])

  if (!preview) return null
  if (preview.collapsed)
    return (
      <div className={css.reopen}>
        <TitleButton icon="sidePanel" label="展开文件预览" expanded={false} onClick={() => send('expand')} />
      </div>
    )
  // When expanded, the strip is drawn at 100%, but the width told to the parent remains
  // `preview.width`; the parent learns of the full width through `onExpandedChange`.
  return (
    <div
      role="group"
      aria-label="文件预览标签栏"
      className={css.strip}
      data-expanded={isExpanded}
      style={{ width: isExpanded ? '100%' : preview.width }}
    >
      <FileTabList
        tabs={preview.tabs}
        selected={preview.fileId}
        onSelect={(id) => send('activate-tab', id)}
        onClose={(id) => send('close-tab', id)}
      />
      <TitleButton
        icon={isExpanded ? 'leaveFullWidth' : 'fullWidth'}
        label={isExpanded ? '退出全屏阅读' : '全屏阅读'}
        pressed={isExpanded}
        onClick={() => send('toggle-fullscreen')}
      />
      {!isExpanded && <TitleButton icon="sidePanel" label="收起文件预览" expanded onClick={() => send('collapse')} />}
    </div>
  )
}
