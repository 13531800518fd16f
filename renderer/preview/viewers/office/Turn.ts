/** Milliseconds after which others get their turn. */
const LONGEST = 8

/** Long work that may pause wherever it yields. */
export type Steps<Result> = Generator<undefined, Result>

/** Does the work at once. */
export function finish<Result>(steps: Steps<Result>): Result {
  let step = steps.next()
  while (!step.done) step = steps.next()
  return step.value
}

/** Lets the page draw and answer while a long file is read. */
export class Turn {
  private start = performance.now()

  constructor(private readonly signal: AbortSignal) {}

  private get isOver(): boolean {
    return performance.now() - this.start >= LONGEST
  }

  /** Throws when nobody wants the file any more. */
  async offer(): Promise<void> {
    if (!this.isOver) return
    await new Promise((go) => setTimeout(go))
    this.signal.throwIfAborted()
    this.start = performance.now()
  }

  async finish<Result>(steps: Steps<Result>): Promise<Result> {
    let step = steps.next()
    while (!step.done) {
      if (this.isOver) await this.offer()
      step = steps.next()
    }
    return step.value
  }
}
