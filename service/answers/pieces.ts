import type { AnswerStep, TextStep } from './steps'

/** One event of an answer stream, before it gets its ids and its time. */
export interface Piece {
  /** Milliseconds after the piece before. */
  after: number
  event: string
  data: Record<string, unknown>
  /** What the history keeps of it. */
  step?: AnswerStep
}

const CHARACTERS_PER_SECOND = 140
const CHARACTERS_PER_PIECE = 4
/** However long a text is, it comes in at most so many pieces, within so much time. */
const MOST_PIECES = 2_000
const LONGEST_MS = 10_000
const THINKING_MS = 250
const BLOCK_MS = 100
const SOUND_PIECES = 8
const SOUND_MS = 300

/** Cuts an answer into the events that carry it, at a pace that can be read along. */
export function cutIntoPieces(steps: AnswerStep[], turnId: string): Piece[] {
  const pieces = steps.flatMap((step, index): Piece[] => {
    if (step.kind === 'tool') {
      const call = { toolCallId: toolCallId(turnId, index), name: step.name, detail: describe(step.input) }
      return [
        { after: THINKING_MS, event: 'tool', data: { ...call, phase: 'start', status: 'running' } },
        {
          after: step.seconds * 1_000,
          event: 'tool',
          data: { ...call, phase: 'result', status: 'done', result: step.result },
          step,
        },
      ]
    }
    if (step.kind === 'failure')
      return [{ after: THINKING_MS, event: 'error', data: { reason: step.reason, message: step.message }, step }]
    if (step.kind === 'stage' || step.kind === 'file') return []
    if (step.kind === 'report')
      return [{ after: step.seconds * 1_000, event: step.kind, data: { ...step.frame }, step }]
    if (step.kind === 'block' || step.kind === 'frame')
      return [
        {
          after: step.kind === 'block' && step.seconds ? step.seconds * 1_000 : BLOCK_MS,
          event: step.kind,
          data: { ...step },
          step,
        },
      ]
    return cutText(step)
  })
  const last = steps.at(-1)?.kind
  if (last !== 'failure' && last !== 'frame') pieces.push({ after: 50, event: 'done', data: { done: {} } })
  return pieces
}

export const toolCallId = (turnId: string, index: number) => `${turnId}-call-${index}`

function describe(input: Record<string, unknown>): string {
  return String(Object.values(input).find((value) => typeof value === 'string') ?? '')
}

export function cutText({ kind, text }: TextStep): Piece[] {
  if (kind === 'status' || kind === 'replacement' || kind === 'spoken') {
    const first: Piece = { after: THINKING_MS, event: kind, data: { content: text }, step: { kind, text } }
    return kind === 'spoken' ? [first, ...cutSound(text)] : [first]
  }
  // by code points: half a character can't be sent
  const characters = Array.from(text)
  const count = Math.min(Math.ceil(characters.length / CHARACTERS_PER_PIECE), MOST_PIECES)
  const duration = Math.min((characters.length / CHARACTERS_PER_SECOND) * 1_000, LONGEST_MS)
  return Array.from({ length: count }, (_, index) => {
    const from = border(index, count, characters.length)
    const part = characters.slice(from, border(index + 1, count, characters.length)).join('')
    return {
      after: duration / count,
      event: kind === 'text' ? 'message' : kind,
      data: kind === 'text' ? { role: 'assistant', message: { role: 'assistant', content: part } } : { content: part },
      step: { kind, text: part },
    }
  })
}

/** The sound of a spoken text takes its time to be made. */
const cutSound = (text: string): Piece[] =>
  Array.from({ length: SOUND_PIECES }, (_, part) => ({
    after: SOUND_MS,
    event: 'sound',
    data: { content: text, from: part / SOUND_PIECES, to: (part + 1) / SOUND_PIECES },
  }))

/** Where a piece begins: evenly spread, but shifted a little so that pieces differ in length as real ones do. */
function border(index: number, count: number, length: number): number {
  if (index === 0 || index === count) return index === 0 ? 0 : length
  const size = length / count
  return Math.round(index * size + (((index * 7) % 5) - 2) * size * 0.2)
}
