import { useEffect, useState, type CSSProperties } from 'react'
import { Icon, type IconName } from '../../shell/brand/Icon'
import { onPush, tell } from '../../shell/host'
import { useSearchKey } from '../../shell/workbench/useSearchKey'
import { TabBar } from './TabBar'
import css from './TitleBarPage.module.css'
import { useActiveTab } from './useActiveTab'
import { WorkbenchFileTabs } from './WorkbenchFileTabs'
import { WORKBENCH_TITLE_HEIGHT } from './workbenchPage'

function useSidebarCollapsed(): boolean {
  const [collapsed, setCollapsed] = useState(false)
  useEffect(() => onPush('workbench:sidebar-changed', setCollapsed), [])
  return collapsed
}

/** The main window's own page: a band above the tabs that continues the desk's layout. */
export function TitleBarPage() {
  const { tabId, isWorkbench, layout } = useActiveTab()
  const collapsed = useSidebarCollapsed()
  const [previewExpanded, setPreviewExpanded] = useState(false)
  const [previewWidth, setPreviewWidth] = useState(0)
  useSearchKey()

  const style = {
    '--shell-title-height': `${WORKBENCH_TITLE_HEIGHT}px`,
    '--shell-canvas-end': layout ? `${layout.canvasWidth}px` : undefined,
    '--shell-content-background': `var(--ui-${layout?.contentSurface ?? 'background'})`,
    '--shell-preview-width': `${previewWidth}px`,
  } as CSSProperties

  return (
    <header
      aria-label="窗口标题栏"
      className={css.band}
      data-workbench={isWorkbench}
      data-collapsed={collapsed}
      style={style}
    >
      <TabBar />
      {isWorkbench && !previewExpanded && (
        <>
          <div className={css.tools}>
            <Tool
              icon="sidebar"
              label={collapsed ? '展开侧栏' : '收起侧栏'}
              expanded={!collapsed}
              onClick={() => tell('workbench:toggle-sidebar')}
            />
            <Tool
              icon="search"
              label="搜索历史"
              tooltip="搜索历史（⌘/Ctrl K）"
              onClick={() => tell('workbench:search-history')}
            />
          </div>
          <div className={css.title} title={layout?.title}>
            {layout?.title}
          </div>
        </>
      )}
      <WorkbenchFileTabs
        active={isWorkbench}
        tabId={tabId}
        onExpandedChange={setPreviewExpanded}
        onWidthChange={setPreviewWidth}
      />
    </header>
  )
}

interface ToolProps {
  icon: IconName
  label: string
  tooltip?: string
  expanded?: boolean
  onClick: () => void
}

function Tool({ icon, label, tooltip = label, expanded, onClick }: ToolProps) {
  return (
    <button type="button" title={tooltip} aria-label={label} aria-expanded={expanded} onClick={onClick}>
      <Icon name={icon} size={18} />
    </button>
  )
}
