import type { TaskHelperMessage } from '../../conversation'

const STEP_S = 0.05
const LONGEST_S = 0.3

/** Lets each new message come in once, several one after the other; those of the history just stand there. */
export class Entrances {
  private readonly seen = new Set<string>()
  private together = 0

  /** Seconds until the message comes in; undefined: it has been here. */
  delayOf({ id, metadata }: TaskHelperMessage): number | undefined {
    if (metadata?.historyHydrated || this.seen.has(id)) return undefined
    this.seen.add(id)
    if (this.together === 0) queueMicrotask(() => (this.together = 0))
    return Math.min(STEP_S * this.together++, LONGEST_S)
  }
}
