/** Milliseconds after which others get their turn. */
const LONGEST = 16

/** Lets the page draw and answer while a long file is read. */
export class Turn {
  private start = performance.now()

  constructor(private readonly signal: AbortSignal) {}

  /** Throws when nobody wants the file any more. */
  async offer(): Promise<void> {
    if (performance.now() - this.start < LONGEST) return
    await new Promise((go) => setTimeout(go))
    this.signal.throwIfAborted()
    this.start = performance.now()
  }
}
