import { AnswerDrawing } from './drawing/AnswerDrawing'

/** Milliseconds of one step. */
const STEP = 8

/** The HTML of a finished text, as the page would show it. A long one is drawn in steps. */
export async function drawToHtml(text: string): Promise<string> {
  const box = document.createElement('div')
  const drawing = new AnswerDrawing(box, {})
  drawing.set(text, true)
  for (;;) {
    const end = performance.now() + STEP
    if (drawing.work(() => performance.now() > end)) return box.innerHTML
    await new Promise((resolve) => setTimeout(resolve))
  }
}
