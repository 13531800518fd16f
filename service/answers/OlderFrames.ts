/*
 * Translates the events of an answer into the text frames of the older protocol. One instance
 * serves one answer from beginning to end, because it remembers since when thinking has been going
 * on and which mark must close the answer. Events go in through `of`, which puts the end of the
 * thinking before the first frames of anything else.
 */
import { writeSound } from '../files/writeSound'
import { writeBlock } from './blocks'
import type { BlockStep, ToolStep } from './steps'
import { toolBlocks } from './thinking'

const encode = (text: string) => Buffer.from(text).toString('base64')

/** How fast a text is spoken. */
const CHARACTERS_PER_SECOND = 5

/** What the events of an answer are in the older protocol: pieces of the text in Base64, blocks about it, then marks. */
export class OlderFrames {
  /**
   * Zero means that no thinking is open.
   */
  private thinkingSince = 0
  /** An answer may end with a button. */
  private ending = '<end>'

  constructor(
    private readonly sid: string,
    /** Mind maps know nothing but their text. */
    private readonly tellsThoughts: boolean,
  ) {}

  of(event: string, data: Record<string, unknown>): string[] {
    if (event === 'reasoning') return this.tellsThoughts ? [this.think('ing', { content: data.content })] : []
    // An event without frames, such as a tool that has only started, leaves the thinking open.
    // Otherwise the time is rounded up: 2,300 ms are told as 3 seconds.
    const frames = this.framesOf(event, data)
    if (frames.length === 0 || this.thinkingSince === 0) return frames
    const thinkElapsedTime = Math.ceil((Date.now() - this.thinkingSince) / 1_000)
    // Must come before the reset: think() sets the start anew when it finds zero, and the next
    // event would then close a thinking that was never begun.
    const end = this.think('end', { thinkElapsedTime })
    this.thinkingSince = 0
    return [end, ...frames]
  }

  private think(status: string, data: object): string {
    this.thinkingSince ||= Date.now()
    return encode(`<deep_r7>${JSON.stringify({ stage: 'thinking', data: { type: 'thinking', status, ...data } })}`)
  }

  private framesOf(event: string, data: Record<string, unknown>): string[] {
    switch (event) {
      case 'message':
        return [encode((data.message as { content: string }).content)]
      case 'replacement':
        return [`<replace>${encode(String(data.content))}`]
      case 'spoken':
        return [encode(`\`\`\`multi_audio_instruction\n${JSON.stringify(data)}\n\`\`\``)]
      case 'sound':
        return [encode(`\`\`\`multi_audio_stream\n${soundBetween(data)}\n\`\`\``)]
      case 'tool':
        return this.tellsThoughts && data.phase === 'result'
          ? toolBlocks(data as unknown as ToolStep).map((block) => encode(`<deep_r7>${JSON.stringify(block)}`))
          : []
      case 'block':
        // A button yields no frame here; it is held back and takes the place of `<end>` when the
        // answer is done or cancelled.
        if (data.name === 'button') this.ending = `${String(data.content)}<button>`
        return data.name === 'extension' || data.name === 'button'
          ? []
          : [encode(writeBlock(data as unknown as BlockStep))]
      case 'frame':
        return [String(data.text)]
      case 'error':
        // These three frames travel as plain text, not in Base64, and bring their own end mark.
        return ['[error]', JSON.stringify({ key: 500, descr: data.message }), '<end>']
      case 'done':
      case 'cancelled':
        return [this.ending, `${this.sid}<sid>`]
      default:
        return []
    }
  }
}

/**
 * Ten characters make a sound of length 2.
 */
export const soundOf = (text: string) => writeSound(text.length / CHARACTERS_PER_SECOND)

/**
 * `from` and `to` are fractions of the whole sound, which is made again for each event and then
 * cut. Both ends are rounded alike, so a part that begins where another ended neither loses nor
 * repeats a byte.
 */
function soundBetween({ content, from, to }: Record<string, unknown>): string {
  const sound = soundOf(String(content))
  return sound
    .subarray(Math.round(Number(from) * sound.length), Math.round(Number(to) * sound.length))
    .toString('base64')
}
