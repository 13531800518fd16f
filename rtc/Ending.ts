/**
 * The end of something that lasts, such as a stay in a room, with its reason. The abort signals of older browsers, in
 * which the library works too, know no reasons.
 */
export class Ending {
  private reason?: Error
  private readonly listeners = new Set<(reason: Error) => void>()

  get isOver() {
    return this.reason !== undefined
  }

  end(reason: Error) {
    if (this.reason) return
    this.reason = reason
    for (const listener of this.listeners) listener(reason)
    this.listeners.clear()
  }

  /** Throws the reason when it's over. */
  check() {
    if (this.reason) throw this.reason
  }

  /** Calls at once when it's over already. Answers how to stop listening. */
  whenOver(listener: (reason: Error) => void): () => void {
    if (this.reason) listener(this.reason)
    else this.listeners.add(listener)
    return () => this.listeners.delete(listener)
  }

  /** Settles like the work, but rejects with the reason when the end comes first. */
  async during<Result>(work: Promise<Result>): Promise<Result> {
    let forget = () => {}
    const over = new Promise<never>((_resolve, reject) => {
      forget = this.whenOver(reject)
    })
    try {
      return await Promise.race([work, over])
    } finally {
      forget()
    }
  }

  /** Milliseconds; the end cuts them short and rejects. */
  async pause(time: number): Promise<void> {
    let timer: ReturnType<typeof setTimeout> | undefined
    try {
      await this.during(new Promise<void>((resolve) => (timer = setTimeout(resolve, time))))
    } finally {
      clearTimeout(timer)
    }
  }
}
