import { useEffect, useState } from 'react'
import type { TabRecord } from '../../../shared/channels/tabs'
import type { WorkbenchTitlebarLayout } from '../../../shared/channels/workbench'
import { ask, onPush } from '../../shell/host'
import { mirrorHost } from './mirrorHost'
import { isWorkbenchPage } from './workbenchPage'

function useTabs(): TabRecord[] {
  const [tabs, setTabs] = useState<TabRecord[]>([])
  useEffect(
    () =>
      mirrorHost(
        (take) => onPush('tab:list-changed', take),
        () => ask('tab:list'),
        setTabs,
      ),
    [],
  )
  return tabs
}

/** Milliseconds in which a desk that loads again is back. */
const RELOAD = 1000

/** Passes values on, but an absence only when it lasts: else the title bar would flicker at each load of the desk. */
function calmly<T>(take: (value: T) => void): (value: T) => void {
  let timer: ReturnType<typeof setTimeout> | undefined
  return (value) => {
    clearTimeout(timer)
    if (value) take(value)
    else timer = setTimeout(() => take(value), RELOAD)
  }
}

/** The active tab, how the title bar goes on above it when it is the desk, and the web page that waits behind that. */
export function useActiveTab() {
  const tabs = useTabs()
  const [hasControls, setHasControls] = useState(false)
  const [layout, setLayout] = useState<WorkbenchTitlebarLayout | null>(null)

  const [takeControls] = useState(() => calmly(setHasControls))
  const [takeLayout] = useState(() => calmly(setLayout))

  // the host answers for the tab that is active now
  useEffect(
    () =>
      mirrorHost(
        (take) => onPush('workbench:controls-changed', take),
        () => ask('workbench:get-controls'),
        takeControls,
      ),
    [tabs, takeControls],
  )
  useEffect(
    () =>
      mirrorHost(
        (take) => onPush('workbench:layout-changed', take),
        () => ask('workbench:get-layout'),
        takeLayout,
      ),
    [tabs, takeLayout],
  )
  const tab = tabs.find(({ active }) => active)
  const waiting = tabs.find((one) => one.waiting)
  return { tab, isWorkbench: isWorkbenchPage(tab?.url ?? '') && hasControls, layout, waiting }
}
