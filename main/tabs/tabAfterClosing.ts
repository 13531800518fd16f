import type { BrowserTab } from './BrowserTab'

/**
 * The tab to show once this one is closed: the one from which it was opened, else the active tab's neighbour on the
 * right or, at the end, on the left. None when the shown tab stays.
 */
export function tabAfterClosing(
  tabs: ReadonlyArray<Pick<BrowserTab, 'id' | 'parentId'>>,
  activeTabId: number,
  tabId: number,
): number | undefined {
  const remaining = tabs.filter(({ id }) => id !== tabId)
  const position = tabs.findIndex(({ id }) => id === tabId)
  const parentId = tabs[position]?.parentId
  if (remaining.some(({ id }) => id === parentId)) return parentId
  if (tabId !== activeTabId) return undefined
  return (remaining[position] ?? remaining.at(-1))?.id
}
