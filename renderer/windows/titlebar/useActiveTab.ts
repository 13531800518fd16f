import { useEffect, useState } from 'react'
import type { TabRecord } from '../../../shared/channels/tabs'
import type { WorkbenchTitlebarLayout } from '../../../shared/channels/workbench'
import { ask, onPush } from '../../shell/host'
import { mirrorHost } from './mirrorHost'
import { isWorkbenchPage } from './workbenchPage'

function useTabs(): TabRecord[] {
  const [tabs, setTabs] = useState<TabRecord[]>([])
  useEffect(() => {
    const ends = [
      mirrorHost(
        (take) => onPush('tab:list-changed', take),
        () => ask('tab:list'),
        setTabs,
      ),
      // switching between tabs pushes no list
      onPush('tab:active-changed', (activeId) =>
        setTabs((known) => known.map((tab) => ({ ...tab, active: tab.id === activeId }))),
      ),
    ]
    return () => {
      for (const end of ends) end()
    }
  }, [])
  return tabs
}

/** The active tab, and how the title bar goes on above it when it is the desk. */
export function useActiveTab() {
  const tabs = useTabs()
  const [hasControls, setHasControls] = useState(false)
  const [layout, setLayout] = useState<WorkbenchTitlebarLayout | null>(null)

  // the host answers for the tab that is active now
  useEffect(
    () =>
      mirrorHost(
        (take) => onPush('workbench:controls-changed', take),
        () => ask('workbench:get-controls'),
        setHasControls,
      ),
    [tabs],
  )
  useEffect(
    () =>
      mirrorHost(
        (take) => onPush('workbench:layout-changed', take),
        () => ask('workbench:get-layout'),
        setLayout,
      ),
    [tabs],
  )
  const tab = tabs.find(({ active }) => active)
  return { tab, isWorkbench: isWorkbenchPage(tab?.url ?? '') && hasControls, layout }
}
