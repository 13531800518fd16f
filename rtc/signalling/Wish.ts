import { ResultCode, type ResultCallback } from '../types/media'

type Outcome = { result: unknown } | { error: string } | 'lost'

interface Options<Value> {
  /** What the server knows. */
  known: Value
  send: (value: Value) => Promise<Outcome>
  /** Whether the server can be told now; what waits is sent by `deliver`. */
  isReady: () => boolean
  /** A refused wish is asked again after the next loss: for what the sender has done in any case, such as a mute. */
  isLasting?: boolean
}

/** Something that the server shall know: told when that's possible, told again after a loss, and only what is new. */
export class Wish<Value> {
  wanted: Value
  private callbacks: ResultCallback[] = []
  private isSending = false
  private isOver = false
  /** An answer was lost: the server may have learnt what it was told, or not. */
  private isUncertain = false

  constructor(private options: Options<Value>) {
    this.wanted = options.known
  }

  set(value: Value, callback: ResultCallback) {
    this.wanted = value
    this.callbacks.push(callback)
    if (this.isOver) this.end()
    else void this.deliver()
  }

  /** The server has learnt a value by another way. */
  confirm(value: Value) {
    this.options.known = value
    this.isUncertain = false
  }

  /** Nothing can be wished any more; who still waits hears that it has failed. */
  end() {
    this.isOver = true
    for (const callback of this.callbacks.splice(0)) callback(ResultCode.Failed, 'closed')
  }

  async deliver(): Promise<void> {
    if (this.isSending || !this.options.isReady()) return
    const value = this.wanted
    const callbacks = this.callbacks.splice(0)
    const tell: ResultCallback = (...result) => callbacks.forEach((callback) => callback(...result))
    if (!this.isUncertain && JSON.stringify(value) === JSON.stringify(this.options.known)) {
      tell(ResultCode.Success, null)
      return
    }
    this.isSending = true
    const outcome = await this.options.send(value)
    this.isSending = false
    this.isUncertain = outcome === 'lost'
    if (outcome === 'lost') {
      this.callbacks.unshift(...callbacks)
      if (this.isOver) this.end()
      return
    }
    const isLatest = this.wanted === value
    // who has asked for the same meanwhile
    if (isLatest) callbacks.push(...this.callbacks.splice(0))
    if ('error' in outcome) {
      if (isLatest && !this.options.isLasting) this.wanted = this.options.known
      tell(ResultCode.Failed, outcome.error)
    } else {
      this.options.known = value
      tell(ResultCode.Success, null)
    }
    if (!isLatest) await this.deliver()
  }
}
