import type { WorkbenchPreviewCommand, WorkbenchPreviewState } from '../../../shared/channels/workbench'

type Key = Pick<KeyboardEvent, 'key' | 'ctrlKey' | 'metaKey' | 'shiftKey'>

/** What a key does to the file preview, wherever in the title bar it is pressed. */
export function previewActionOf(
  { key, ctrlKey, metaKey, shiftKey }: Key,
  { collapsed, expanded }: Pick<WorkbenchPreviewState, 'collapsed' | 'expanded'>,
): WorkbenchPreviewCommand['action'] | undefined {
  if (key.toLowerCase() === 'b' && shiftKey && (ctrlKey || metaKey)) return collapsed ? 'expand' : 'collapse'
  if (key !== 'Escape' || collapsed) return undefined
  return expanded ? 'toggle-fullscreen' : 'collapse'
}

/** The tab that a key leads to from the tab at `index`; the arrows go round. */
export function tabForKey<T>(key: string, tabs: readonly T[], index: number): T | undefined {
  if (key === 'Home') return tabs.at(0)
  if (key === 'End') return tabs.at(-1)
  if (key === 'ArrowRight') return tabs[(index + 1) % tabs.length]
  if (key === 'ArrowLeft') return tabs.at(index - 1)
  return undefined
}
