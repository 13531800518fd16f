/*
 * Pure arithmetic for the side panel: one function limits a requested width, the other divides the
 * window between tab and panel.
 */
import type { Rectangle } from 'electron'
import { PANEL_WIDTH, TAB_BAR_HEIGHT } from '../../shared/measures'

export const DEFAULT_WIDTH = 350

/** The width in the allowed range, or nothing when it is no number. */
export const clampWidth = (width: unknown): number | undefined =>
  typeof width === 'number' && !Number.isNaN(width)
    ? Math.min(Math.max(width, PANEL_WIDTH.least), PANEL_WIDTH.most)
    : undefined

export function layOut(
  window: { width: number; height: number },
  panelWidth: number,
): Record<'tab' | 'panel', Rectangle> {
  const below = { y: TAB_BAR_HEIGHT, height: window.height - TAB_BAR_HEIGHT }
  // A panel width of 0 gives the tab the full width and leaves the panel empty at the right edge.
  const tabWidth = window.width - panelWidth
  return { tab: { x: 0, width: tabWidth, ...below }, panel: { x: tabWidth, width: panelWidth, ...below } }
}
