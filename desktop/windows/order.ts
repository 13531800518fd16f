import type { BaseWindow } from './baseWindow'

/** From the lowest to the topmost, as they were last raised. */
const raised: BaseWindow[] = []

export function raise(window: BaseWindow): void {
  forget(window)
  raised.push(window)
}

export function forget(window: BaseWindow): void {
  const index = raised.indexOf(window)
  if (index >= 0) raised.splice(index, 1)
}

/** As they lie on the screen, the lowest first: children above their parents, and last those that stay on top. */
export function orderedWindows(): BaseWindow[] {
  const withChildren = (window: BaseWindow): BaseWindow[] => [
    window,
    ...raised.filter((child) => child.getParentWindow() === window).flatMap(withChildren),
  ]
  const roots = raised.filter((window) => !window.getParentWindow())
  const all = roots.flatMap(withChildren)
  return all.toSorted((one, other) => one.rank - other.rank)
}
