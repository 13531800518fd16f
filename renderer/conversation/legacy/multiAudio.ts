import { getBase64DecodeStr } from '../answerBlocks'
import { firstText, parseFields } from '../values'
import { isFence } from './fences'

export type MultiAudioFrame =
  | { type: 'instruction'; content: string }
  | { type: 'stream'; audio: string }
  | { type: 'sid'; sid: string }

const contentOf = (text: string, name: string): string => text.replace(name, '').replace(/[`\n]/g, '')

/** A frame of a spoken answer: its text, a piece of its sound, or at last its id. */
export function parseMultiAudioFrame(data: string): MultiAudioFrame {
  const text = getBase64DecodeStr(data)
  if (isFence(text, 'multi_audio_instruction')) {
    return { type: 'instruction', content: firstText(parseFields(contentOf(text, 'multi_audio_instruction'))?.content) }
  }
  if (isFence(text, 'multi_audio_stream')) return { type: 'stream', audio: contentOf(text, 'multi_audio_stream') }
  return { type: 'sid', sid: data.replace('<sid>', '') }
}

/** Base64 of either alphabet as one character a byte; nothing when it is none. */
export function readAudioBytes(audio: string): string {
  try {
    return atob(audio.replaceAll('-', '+').replaceAll('_', '/'))
  } catch (error) {
    console.warn('A piece of sound could not be read', error)
    return ''
  }
}
