export interface Drawing {
  /** Works until all is drawn, which it answers, or the time is over. */
  work(isOver: () => boolean): boolean
}

/** Milliseconds of work, and of rest behind it: one step a frame, most of which is left to laying out and painting. */
const STEP = 5
const REST = 14
/** What is new on the screen gets more, since the page is shown only afterwards. */
const FIRST_STEP = 16

const waiting = new Set<Drawing>()
let planned = false

/** The newest first: conversations open at their end. */
function work(milliseconds: number): void {
  const end = performance.now() + milliseconds
  const isOver = (): boolean => performance.now() >= end
  for (const drawing of [...waiting].toReversed()) {
    try {
      if (drawing.work(isOver)) waiting.delete(drawing)
    } catch (error) {
      waiting.delete(drawing) // the others go on
      reportError(error)
    }
    if (isOver()) break
  }
  planned = waiting.size > 0
  if (planned) setTimeout(work, REST, STEP)
}

/**
 * Draws soon, if possible before the page is shown again. All answers of a page share the time, so that neither a long
 * one nor many at once hold it up.
 */
export function planDrawing(drawing: Drawing, isNew: boolean): void {
  waiting.delete(drawing)
  waiting.add(drawing)
  if (planned) return
  planned = true
  queueMicrotask(() => work(isNew ? FIRST_STEP : STEP))
}

export const cancelDrawing = (drawing: Drawing): void => void waiting.delete(drawing)
