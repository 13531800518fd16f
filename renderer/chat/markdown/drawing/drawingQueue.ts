export interface Drawing {
  /** Works until all is drawn, which it answers, or the time is over. */
  work(isOver: () => boolean): boolean
}

/** Milliseconds before the page is shown, and for each step afterwards; the browser needs the rest of a frame. */
const FIRST_STEP = 16
const STEP = 8

const waiting = new Set<Drawing>()
let planned = false

/** The newest first: conversations open at their end. */
function work(milliseconds: number): void {
  const end = performance.now() + milliseconds
  const isOver = (): boolean => performance.now() >= end
  for (const drawing of [...waiting].toReversed()) {
    if (drawing.work(isOver)) waiting.delete(drawing)
    if (isOver()) break
  }
  planned = waiting.size > 0
  if (planned) setTimeout(work, 0, STEP)
}

/**
 * Draws soon, if possible before the page is shown again. All answers of a page share the time, so that neither a long
 * one nor many at once hold it up.
 */
export function planDrawing(drawing: Drawing): void {
  waiting.delete(drawing)
  waiting.add(drawing)
  if (planned) return
  planned = true
  queueMicrotask(() => work(FIRST_STEP))
}

export const cancelDrawing = (drawing: Drawing): void => void waiting.delete(drawing)
