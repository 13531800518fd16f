/*
 * Draws the preview's files as a row of tabs, each with a close button. Which tab is selected is
 * the parent's affair: clicks and keys only report an id, and the look follows the `selected`
 * prop. The focus, however, is moved here, and the selected tab is kept in sight.
 */
import { useEffect, useRef, type KeyboardEvent } from 'react'
import type { WorkbenchPreviewTab } from '../../../shared/channels/workbench'
import { Icon } from '../../shell/ui/marks/Icon'
import { fileIcon } from '../../shell/ui/things/fileIcon'
import { tabForKey } from './previewKeys'
import css from './WorkbenchFileTabs.module.css'

interface FileTabListProps {
  tabs: readonly WorkbenchPreviewTab[]
  selected: number
  onSelect: (id: number) => void
  onClose: (id: number) => void
}

export function FileTabList({ tabs, selected, onSelect, onClose }: FileTabListProps) {
  const list = useRef<HTMLDivElement>(null)
  // Finds a tab by its id in the page, so no ref per tab has to be kept; there is nothing to find
  // before the list is mounted.
  const tabOf = (id: number): HTMLElement | null | undefined =>
    list.current?.querySelector<HTMLElement>(`[role="tab"][data-id="${id}"]`)

  // An observer also reports once when it begins to observe, so a new selection or number of tabs
  // scrolls without any resize. The tab's parent is scrolled to, which brings the close button
  // along.
  useEffect(() => {
    // also when the strip becomes narrower
    const observer = new ResizeObserver(() =>
      tabOf(selected)?.parentElement?.scrollIntoView({ block: 'nearest', inline: 'nearest' }),
    )
    if (list.current) observer.observe(list.current)
    return () => observer.disconnect()
  }, [selected, tabs.length])

  const handleKeyDown = (event: KeyboardEvent, index: number): void => {
    const next = tabForKey(event.key, tabs, index)
    // Keys that choose no tab keep their usual effect.
    if (!next) return
    event.preventDefault()
    onSelect(next.id)
    // Doesn't wait for the parent to change `selected`: a tab with `tabIndex` -1 can still be
    // focused from code.
    tabOf(next.id)?.focus()
  }
  return (
    <div ref={list} role="tablist" aria-label="预览文件" className={css.list}>
      {tabs.map(({ id, fileName, fileType }, index) => (
        <div key={id} role="presentation" className={css.item} data-selected={id === selected}>
          <button
            type="button"
            role="tab"
            className={css.tab}
            data-id={id}
            title={fileName}
            aria-label={fileName}
            aria-selected={id === selected}
            tabIndex={id === selected ? 0 : -1}
            onClick={() => onSelect(id)}
            onKeyDown={(event) => handleKeyDown(event, index)}
          >
            <img src={fileIcon(fileType)} alt="" />
            <span>{fileName}</span>
          </button>
          <button
            type="button"
            className={css.close}
            title="关闭文件"
            aria-label={`关闭 ${fileName}`}
            tabIndex={id === selected ? 0 : -1}
            onClick={() => onClose(id)}
          >
            <Icon name="close" size={12} />
          </button>
        </div>
      ))}
    </div>
  )
}
