import { writeBlock } from './blocks'
import type { BlockStep } from './steps'

const encode = (text: string) => Buffer.from(text).toString('base64')

/** What an event of an answer is in the older protocol: pieces of the text in Base64, blocks about it, then marks. */
export function legacyFrames(event: string, data: Record<string, unknown>, sid: string): string[] {
  switch (event) {
    case 'message':
      return [encode((data.message as { content: string }).content)]
    case 'replacement':
      return [`<replace>${encode(String(data.content))}`]
    case 'block':
      return [encode(writeBlock(data as unknown as BlockStep))]
    case 'frame':
      return [String(data.text)]
    case 'error':
      return ['[error]', JSON.stringify({ key: 500, descr: data.message }), '<end>']
    case 'done':
    case 'cancelled':
      return ['<end>', `${sid}<sid>`]
    default:
      return []
  }
}
