/*
 * Flattens a window's tree of views into a list of its visible pages, placed relative to the
 * window instead of the view around them.
 */
import type { Rectangle } from 'electron'
import type { WebContents } from '../contents/webContents'
import type { BaseWindow } from './baseWindow'
import type { View } from './view'
import { WebContentsView } from './webContentsView'

/** A visible page of a window, at its place in it. */
export interface Layer extends Rectangle {
  contents: WebContents
  borderRadius: number
  backgroundColor: string
}

/** The lowest first. */
export const layersOf = (window: BaseWindow): Layer[] => window.pages.flatMap((view) => layersIn(view, 0, 0))

/**
 * A hidden view hides its whole subtree. A child at x 10 in a view at x 100 comes out at 110.
 */
function layersIn(view: View, left: number, top: number): Layer[] {
  if (!view.getVisible()) return []
  const { x, y, width, height } = view.getBounds()
  const [here, down] = [left + x, top + y]
  const { borderRadius, backgroundColor } = view
  const own =
    view instanceof WebContentsView && view.webContents && width > 0 && height > 0
      ? [{ contents: view.webContents, x: here, y: down, width, height, borderRadius, backgroundColor }]
      : []
  // A view without a size or page adds no layer, but its children still count; they follow it and
  // so lie above.
  return [...own, ...view.children.flatMap((child) => layersIn(child, here, down))]
}
