import { type Fields, firstGiven, firstText } from '../../conversation'
import type { TaskHelperEvent } from '../stream/taskEvents'

const MOST_KEYS = 2000
const MOST_CONVERSATIONS = 12

interface Seen {
  keys: Set<string>
  /** Highest sequence by run of the service. */
  highest: Map<string, number>
  /** The same as it was when the stream began that may repeat things. */
  before: Map<string, number>
}

export function sequenceOf({ seq, sequence, sequence_id: id }: Fields = {}): number | undefined {
  const value = firstGiven(seq, sequence, id)
  return value === undefined || Number.isNaN(Number(value)) ? undefined : Number(value)
}

const runOf = ({ session_id: id, sessionId }: Fields = {}): string => {
  return firstText(id, sessionId)
}

function keyOf({ type, metadata, toolCallId, phase, eventId, eventIndex }: TaskHelperEvent): string {
  const [run, sequence] = [runOf(metadata), sequenceOf(metadata)]
  const extra = type === 'tool' ? `${toolCallId as string}:${phase}` : ''
  if (run && sequence !== undefined) return `protocol:${run}:${sequence}:${type}:${extra}`
  return eventId ? `sse:${eventId}:${eventIndex}` : ''
}

/** Knows the events again that a stream repeats when it is taken up anew. */
export class SeenEvents {
  /** Least recently used first. */
  private readonly conversations = new Map<string, Seen>()

  startRepetition(chatId: string): void {
    const seen = this.seenIn(chatId)
    seen.before = new Map(seen.highest)
  }

  /** True for an event that was there before; each is remembered. */
  isRepeated(chatId: string, event: TaskHelperEvent): boolean {
    const { keys, highest, before } = this.seenIn(chatId)
    const [run, sequence, key] = [runOf(event.metadata), sequenceOf(event.metadata), keyOf(event)]
    if (!key) return false
    // keys are forgotten after a while; a sequence tells of everything before it
    const isOld = run !== '' && sequence !== undefined && sequence < (before.get(run) ?? 0)
    if (isOld || keys.has(key)) return true
    keys.add(key)
    if (keys.size > MOST_KEYS) keys.delete(keys.values().next().value!)
    if (run && sequence !== undefined) highest.set(run, Math.max(sequence, highest.get(run) ?? 0))
    return false
  }

  /** What is loaded again is told from its beginning. */
  forget(chatId?: string): void {
    if (chatId === undefined) this.conversations.clear()
    else this.conversations.delete(chatId)
  }

  private seenIn(chatId: string): Seen {
    const seen = this.conversations.get(chatId) ?? { keys: new Set(), highest: new Map(), before: new Map() }
    this.conversations.delete(chatId)
    this.conversations.set(chatId, seen)
    if (this.conversations.size > MOST_CONVERSATIONS) this.conversations.delete(this.conversations.keys().next().value!)
    return seen
  }
}
