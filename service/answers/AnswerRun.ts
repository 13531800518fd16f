import { keepSoon } from '../keeping/folder'
import type { Piece } from './pieces'
import { onSpeedChange, speedOf } from './speed'
import { type AnswerStep, joinSteps } from './steps'

/** An event as it travels, with its data complete. */
interface SentEvent {
  event: string
  data: Record<string, unknown>
}

/** Names that a page finds an answer by. */
interface RunIds {
  reqId: string
  requestId: string
  conversationId: string
}

/** An answer being given. It goes on whether or not anybody listens, so that a lost connection can return to it. */
export class AnswerRun {
  readonly sent: SentEvent[] = []
  /** In the pieces in which it came. */
  readonly given: AnswerStep[] = []
  ended = false
  private readonly listeners = new Set<(event: SentEvent) => void>()
  /** When the last piece was due: late timers don't slow the answer down. */
  private clock = Date.now()
  private timer: NodeJS.Timeout | undefined
  private readonly unfollowSpeed = onSpeedChange(() => {
    // what is left goes at the new pace, without making up for the old one
    this.clock = Date.now()
    clearTimeout(this.timer)
    this.timer = setTimeout(() => this.giveWhatIsDue())
  })

  constructor(
    readonly ids: RunIds,
    private readonly pieces: Piece[],
    /** It may ask for a pace of its own. */
    private readonly question: string,
    private readonly onEnd: (given: AnswerStep[], isStopped: boolean) => void,
  ) {
    this.emit('session', {})
    this.timer = setTimeout(() => this.giveWhatIsDue())
  }

  /** Tells every event to come; the result stops it. */
  listen(listener: (event: SentEvent) => void): () => void {
    this.listeners.add(listener)
    return () => this.listeners.delete(listener)
  }

  /** What has been given so far. */
  get steps(): AnswerStep[] {
    return joinSteps(this.given)
  }

  cancel() {
    if (!this.ended) this.end('cancelled', {})
  }

  private giveWhatIsDue() {
    for (let piece = this.pieces[0]; piece; piece = this.pieces[0]) {
      const due = this.clock + piece.after / speedOf(this.question)
      if (due > Date.now()) {
        this.timer = setTimeout(() => this.giveWhatIsDue(), due - Date.now())
        return
      }
      this.clock = due
      this.pieces.shift()
      if (piece.step) this.given.push(piece.step)
      if (this.pieces.length === 0) return this.end(piece.event, piece.data)
      this.emit(piece.event, piece.data)
    }
  }

  private end(event: string, data: Record<string, unknown>) {
    clearTimeout(this.timer)
    this.unfollowSpeed()
    this.ended = true
    this.onEnd(this.steps, event === 'cancelled')
    this.emit(event, data)
    this.listeners.clear()
    keepSoon()
  }

  private emit(event: string, data: Record<string, unknown>) {
    const complete = { ...this.ids, chatType: 'new_line', timestamp: new Date().toISOString(), ...data }
    const sent = { event, data: complete }
    this.sent.push(sent)
    for (const listener of this.listeners) listener(sent)
  }
}
