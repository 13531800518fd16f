import { useEffect, useLayoutEffect, useState } from 'react'
import type { Veil, WorkbenchTitlebarLayout } from '../../shared/channels/workbench'
import { useIsAnswering } from '../conversationList'
import { useZoom } from '../preview'
import { eventBus } from '../shell/eventBus'
import { ask, tell } from '../shell/host'
import { reportDesktopPage } from '../shell/statistics'
import { watchVeil } from '../shell/theme/watchVeil'
import type { DeskMode } from '../conversationList'
import type { Surface } from './titlebarLayout'

const reportActivity = (running: boolean): void => {
  // the host only uses it to keep the computer awake; nothing here depends on the answer
  ask('preferences:activity', running).catch(() => {})
}

/** Tells the host whether an answer runs in either mode. */
export function useTaskActivity(): void {
  const running = useIsAnswering()
  useEffect(() => reportActivity(running), [running])
  useEffect(() => () => reportActivity(false), [])
}

/** Lets the title bar go on above the desk as if both were one page. */
export function useTitlebar(
  { canvasWidth, sidebarWidth, contentSurface, title, covered }: WorkbenchTitlebarLayout,
  collapsed: boolean,
): void {
  const zoom = useZoom()
  useEffect(() => {
    tell('workbench:controls', true)
    return () => tell('workbench:controls', false)
  }, [])
  const [veil, setVeil] = useState<Veil>()
  useEffect(() => watchVeil(setVeil), [])
  useLayoutEffect(() => {
    tell('workbench:layout', { canvasWidth, sidebarWidth, contentSurface, title, veil, covered })
  }, [canvasWidth, sidebarWidth, contentSurface, title, veil, covered, zoom])
  useEffect(() => tell('workbench:sidebar', collapsed), [collapsed])
}

/** @param name of what is open; a new conversation has none, and the window then bears the application's */
export function useWindowTitle(name: string): void {
  useEffect(() => tell('tab:set-title', name), [name])
}

const pageOf = (surface: Surface, mode: DeskMode): string => {
  if (surface === 'conversation') return `desktop.${mode}`
  return surface === 'catalog' ? 'desktop.capabilities' : `desktop.${surface}`
}

export function useSurfaceReports(surface: Surface, mode: DeskMode): void {
  useEffect(() => reportDesktopPage(pageOf(surface, mode)), [surface, mode])

  const isHidden = surface !== 'conversation'
  useEffect(() => {
    if (!isHidden) return
    eventBus.emit('stopAudio')
    window.dispatchEvent(new Event('workbench-surface-hidden'))
  }, [isHidden])
}
