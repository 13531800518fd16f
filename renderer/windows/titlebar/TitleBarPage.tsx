/*
 * Puts together the title bar for the tab that is active: page controls for a closable one, tools
 * and title for the desk, then file tabs and the update button. `useActiveTab` gives the tab and
 * the desk's layout, whose widths go to the stylesheet as custom properties. The sidebar button
 * only tells the host, and the pushed reply changes `collapsed`; `held` meanwhile keeps the
 * buttons where they were pressed.
 */
import { useEffect, useState, type CSSProperties } from 'react'
import { onPush, tell } from '../../shell/host'
import { useSearchKey } from '../../shell/useSearchKey'
import { PageControls, ReturnToPage } from './PageControls'
import { TabBar } from './TabBar'
import css from './TitleBarPage.module.css'
import { TitleButton } from './TitleButton'
import { useActiveTab } from './useActiveTab'
import { WorkbenchFileTabs } from './WorkbenchFileTabs'
import { WORKBENCH_TITLE_HEIGHT } from './workbenchPage'

function useSidebarCollapsed(): boolean {
  const [collapsed, setCollapsed] = useState(false)
  // `onPush` gives back the function that ends the subscription, and the effect returns it as its
  // cleanup.
  useEffect(() => onPush('workbench:sidebar-changed', setCollapsed), [])
  return collapsed
}

/** The main window's own page: a band above the tabs that continues the desk's layout. */
export function TitleBarPage() {
  const { tab, isWorkbench, layout, waiting } = useActiveTab()
  const collapsed = useSidebarCollapsed()
  /** The buttons stay under the pointer that has moved the sidebar: a second press must not meet another one. */
  const [held, setHeld] = useState<boolean | null>(null)
  // Both are reported by `WorkbenchFileTabs`: an expanded preview removes the tools and the title,
  // and the width goes into the style.
  const [previewExpanded, setPreviewExpanded] = useState(false)
  const [previewWidth, setPreviewWidth] = useState(0)
  useSearchKey()
  // While the layout isn't known the desk counts as seen, so its tools don't wait for it.
  const isDeskSeen = isWorkbench && !layout?.covered
  /** Of the last one that was open: the buttons stay over its end while they are held. */
  const [sidebarWidth, setSidebarWidth] = useState<number>()
  // Set during the render, so React renders again before it paints; the comparison ends the
  // repetition. A width of 0 or none is passed over: after 240 and then 0, 240 stays.
  if (layout?.sidebarWidth && layout.sidebarWidth !== sidebarWidth) setSidebarWidth(layout.sidebarWidth)

  const style = {
    '--shell-title-height': `${WORKBENCH_TITLE_HEIGHT}px`,
    '--sidebar-width': sidebarWidth && `${sidebarWidth}px`,
    '--shell-canvas-end': layout ? `${layout.canvasWidth}px` : undefined,
    '--shell-content-background': `var(--ui-${layout?.contentSurface ?? 'background'})`,
    '--shell-preview-width': `${previewWidth}px`,
  } as CSSProperties

  return (
    <header
      aria-label="窗口标题栏"
      className={css.band}
      data-workbench={isDeskSeen}
      data-veil={isWorkbench ? layout?.veil : undefined}
      style={style}
    >
      {tab?.closable && <PageControls key={tab.id} tab={tab} />}
      {isDeskSeen && !previewExpanded && (
        <div className={css.tools} data-collapsed={held ?? collapsed} onPointerLeave={() => setHeld(null)}>
          <TitleButton
            icon="sidebar"
            label={collapsed ? '展开侧栏' : '收起侧栏'}
            expanded={!collapsed}
            onClick={({ detail }) => {
              // A click made with the keyboard has a `detail` of 0, and no pointer to stay under.
              // Pressed with the sidebar open, `held` becomes false and stays so through further
              // presses, whatever `collapsed` turns to, until the pointer leaves.
              if (detail > 0) setHeld(held ?? collapsed)
              tell('workbench:toggle-sidebar')
            }}
          />
          <TitleButton
            icon="search"
            label="搜索历史"
            tooltip="搜索历史（⌘/Ctrl K）"
            onClick={() => tell('workbench:search-history')}
          />
        </div>
      )}
      {(isWorkbench || waiting) && !previewExpanded && (
        <div className={css.title} data-collapsed={collapsed && held !== false} data-alone={!isDeskSeen}>
          <h1 title={layout?.title}>{isWorkbench && layout?.title}</h1>
          {waiting && <ReturnToPage tab={waiting} />}
        </div>
      )}
      <WorkbenchFileTabs
        active={isDeskSeen}
        tabId={tab?.id ?? 0}
        onExpandedChange={setPreviewExpanded}
        onWidthChange={setPreviewWidth}
      />
      <TabBar />
    </header>
  )
}
