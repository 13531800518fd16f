/** Lets everything go on that waits for nothing but promises. Timers of the test itself stay real. */
const settle = () => new Promise((resolve) => setImmediate(resolve))

interface Timer {
  due: number
  work: () => void
  period?: number
}

/** Timers that take no time: they run when somebody lets the time pass. */
export class Clock {
  now = 0
  private readonly timers = new Map<number, Timer>()
  private count = 0

  /** What takes the place of the functions of these names. */
  readonly functions = {
    setTimeout: (work: () => void, wait?: number) => this.start(work, wait),
    setInterval: (work: () => void, period?: number) => this.start(work, period, period),
    clearTimeout: (id?: number) => void this.timers.delete(id!),
    clearInterval: (id?: number) => void this.timers.delete(id!),
  }

  private start(work: () => void, wait = 0, period?: number) {
    this.timers.set(++this.count, { due: this.now + Math.max(0, wait), work, period })
    return this.count
  }

  /** What waits for its time, as its source has it. */
  left = () => [...this.timers.values()].map(({ work }) => String(work))

  private next(end: number) {
    let first: [number, Timer] | undefined
    for (const entry of this.timers) if (entry[1].due <= end && !(first && first[1].due <= entry[1].due)) first = entry
    return first
  }

  async pass(time: number) {
    const end = this.now + time
    await settle()
    for (let next = this.next(end); next; next = this.next(end)) {
      const [id, timer] = next
      this.now = timer.due
      if (timer.period === undefined) this.timers.delete(id)
      else timer.due += Math.max(1, timer.period)
      timer.work()
      await settle()
    }
    this.now = end
  }
}
