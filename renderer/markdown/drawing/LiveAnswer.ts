import type { TextRules } from '../text/rules'
import { AnswerDrawing } from './AnswerDrawing'
import { cancelDrawing, planDrawing, type Drawing } from './drawingQueue'

/** Milliseconds between two drawings of a growing text: the longer one takes, the rarer they are. */
const SHORTEST_PAUSE = 16
const LONGEST_PAUSE = 500
const PAUSE_FACTOR = 30
/** Half of the page's time is its own, however long a drawing takes. */
const LEAST_FACTOR = 1

/** Milliseconds for what has just come. Laying it out takes the browser several times as long, in the same frame. */
const GROWTH_STEP = 2

/** Keeps the drawing of an answer up to date while its text arrives, without a drawing for every piece. */
export class LiveAnswer implements Drawing {
  private readonly drawing: AnswerDrawing
  private next: { text: string; complete: boolean } | undefined
  private complete = false
  private isNew = true
  /** All that had come was on the screen once. */
  private hasCaughtUp = false
  private spent = 0
  private pause: ReturnType<typeof setTimeout> | undefined

  /** @param onDrawn called whenever the element shows all of the text */
  constructor(
    private readonly box: HTMLElement,
    rules: TextRules,
    private readonly onDrawn: (complete: boolean) => void,
  ) {
    this.drawing = new AnswerDrawing(box, rules)
  }

  set(text: string, complete: boolean): void {
    this.next = { text, complete }
    if (complete) this.endPause()
    if (this.pause === undefined) planDrawing(this, this.isNew)
  }

  work(isOver: () => boolean): boolean {
    const start = performance.now()
    this.isNew = false
    if (this.next) {
      this.drawing.set(this.next.text, this.next.complete)
      this.complete = this.next.complete
      this.next = undefined
    }
    const isGrowing = this.hasCaughtUp && !this.complete
    const isDrawn = this.drawing.work(isGrowing ? () => performance.now() - start >= GROWTH_STEP : isOver)
    this.spent += performance.now() - start
    if (!isDrawn) return false
    this.hasCaughtUp = true
    this.onDrawn(this.complete)
    if (!this.complete) this.startPause()
    return true
  }

  private startPause(): void {
    const wanted = Math.min(Math.max(this.spent * PAUSE_FACTOR, SHORTEST_PAUSE), LONGEST_PAUSE)
    const length = Math.max(wanted, this.spent * LEAST_FACTOR)
    this.spent = 0
    this.pause = setTimeout(() => {
      this.pause = undefined
      if (this.next) planDrawing(this, false)
    }, length)
  }

  private endPause(): void {
    clearTimeout(this.pause)
    this.pause = undefined
  }

  dispose(): void {
    this.endPause()
    cancelDrawing(this)
    this.box.replaceChildren()
  }
}
