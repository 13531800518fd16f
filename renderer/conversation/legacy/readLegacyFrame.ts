import { getBase64DecodeStr, transformMultiModal } from '../answerBlocks'
import { firstText, parseFields } from '../values'
import { aggregateAllToolFrame, type AllToolGroup, getTraceSourceType, isFence } from './fences'
import { parseMultiAudioFrame, readAudioBytes } from './multiAudio'

/** An answer of the older protocol, as far as it has come. */
export interface LegacyAnswer {
  text: string
  tools: AllToolGroup[]
  /** Blocks that name sources, as they came. */
  traces: string[]
  /** A block of links to other features. */
  temporaryJump: string
  media: ReturnType<typeof transformMultiModal>
  /** The sound of a spoken answer, a character a byte; null for a written one. */
  audio: string | null
  /** Of a failed plugin run. */
  logId: string
  /** The text is complete; the answer's id follows. */
  hasEnded: boolean
  /** Begins with its mark and comes in pieces. */
  refusal: string
  /** The conversation takes no more questions. */
  isForbidden: boolean
  /** The conversation is somebody else's. */
  isForeign: boolean
  end: LegacyEnd | null
  /** By the user. */
  isStopped: boolean
}

/** `key` 20002: the conversation takes no more questions. "broken": the connection ended before the answer. */
export type LegacyEnd =
  | { kind: 'answered'; sid: string }
  | { kind: 'refused'; key: number; message: string }
  | { kind: 'broken' }

export const createLegacyAnswer = (): LegacyAnswer => ({
  text: '',
  tools: [],
  traces: [],
  temporaryJump: '',
  media: null,
  audio: null,
  logId: '',
  hasEnded: false,
  refusal: '',
  isForbidden: false,
  isForeign: false,
  end: null,
  isStopped: false,
})

const REFUSAL = /^\[(error|geeError|needAuthError|pluginError)\]/

/**
 * Adds one frame of an older answer stream: a piece of the answer in Base64, a block about it, or a mark. What comes
 * after the end changes nothing.
 */
export function readLegacyFrame(before: LegacyAnswer, data: string): LegacyAnswer {
  if (before.end) return before
  const answer = data.includes('"key":42009') ? { ...before, logId: firstText(parseFields(data)?.descr) } : before
  if (data === '<end>') {
    return answer.refusal ? { ...answer, end: readRefusal(answer.refusal) } : { ...answer, hasEnded: true }
  }
  if (data === '<kx>') return { ...answer, isForbidden: true }
  if (data === '[belongerr]') return { ...answer, isForeign: true }
  if (answer.refusal || REFUSAL.test(data)) return { ...answer, refusal: answer.refusal + data }

  const text = getBase64DecodeStr(data)
  const isId = data.endsWith('<sid>')
  if (answer.audio !== null || (!isId && isFence(text, 'multi_audio'))) return readSpokenFrame(answer, data)
  const withBlock = isId ? undefined : readBlock(answer, text)
  if (withBlock) return withBlock
  if (answer.hasEnded) return { ...answer, end: { kind: 'answered', sid: data.split('<sid>', 1)[0] ?? '' } }
  return { ...answer, text: answer.text + text }
}

/** Nothing when the text belongs to the answer itself. */
function readBlock(answer: LegacyAnswer, text: string): LegacyAnswer | undefined {
  if (isFence(text, 'allTool')) return { ...answer, tools: aggregateAllToolFrame(answer.tools, text) ?? answer.tools }
  if (isFence(text, 'temporary_jump')) return { ...answer, temporaryJump: text }
  if (getTraceSourceType(text)) return { ...answer, traces: [...answer.traces, text] }
  const isMedia = isFence(text, 'multi') && !isFence(text, 'multi_image_url')
  if (isMedia && !answer.media && !answer.text) return { ...answer, media: transformMultiModal(text) }
  return undefined
}

function readSpokenFrame(answer: LegacyAnswer, data: string): LegacyAnswer {
  const { audio, ...rest } = answer
  const frame = parseMultiAudioFrame(data)
  if (frame.type === 'instruction') return { ...rest, audio: audio ?? '', text: frame.content }
  if (frame.type === 'stream') return { ...rest, audio: (audio ?? '') + readAudioBytes(frame.audio) }
  return { ...rest, audio, end: { kind: 'answered', sid: frame.sid } }
}

function readRefusal(refusal: string): LegacyEnd {
  const { key, descr } = parseFields(refusal.slice(refusal.indexOf('{'))) ?? {}
  return { kind: 'refused', key: Number(key), message: firstText(descr) }
}
