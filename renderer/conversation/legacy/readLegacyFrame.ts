/*
 * Builds an answer out of a stream, one frame a call: it takes the answer so far and gives the
 * next one, leaving the old one unchanged. Reports go to a reader of their own. Otherwise marks
 * and refusals are looked for first, then sound, the id and a new wording, then blocks; what is
 * left is text. Earlier frames decide how later ones are read, through `refusal`, `audio` and
 * `hasEnded`, so frames have to come in their order.
 */
import { getBase64DecodeStr } from '../answerBlocks'
import { firstText, parseFields } from '../values'
import { readBlock } from './blocks'
import { isFence } from './fences'
import type { LegacyAnswer, LegacyEnd } from './legacyAnswer'
import { parseMultiAudioFrame, readAudioBytes } from './multiAudio'
import { readReportFrame } from './reportFrame'

const REFUSAL = /^\[(error|geeError|needAuthError|pluginError)\]/

/** Marks that end an answer on the spot. */
const ends: Record<string, Partial<LegacyAnswer> & { message: string }> = {
  '[belongerr]': { message: '这个对话属于其他账号', isForeign: true },
  '[botwebclose]': { message: '该智能体已下架，请换个智能体试试' },
}

/**
 * Adds one frame of an older answer stream: a piece of the answer in Base64, a block about it, or a mark. What comes
 * after the end changes nothing.
 */
export function readLegacyFrame(before: LegacyAnswer, data: string): LegacyAnswer {
  if (before.end) return before
  if (before.report) return readReportFrame(before, data)
  const answer = data.includes('"key":42009') ? { ...before, logId: firstText(parseFields(data)?.descr) } : before
  if (data === '<end>' || /<\/?button>$/.test(data)) {
    if (answer.refusal) return { ...answer, end: readRefusal(answer.refusal) }
    const reportButton =
      data === '<end>' ? answer.reportButton : (parseFields(data.replace(/<\/?button>$/, '')) ?? null)
    return { ...answer, hasEnded: true, reportButton }
  }
  if (data === '<kx>') return { ...answer, isForbidden: true }
  // Looks at own keys only, so that a frame such as "constructor" doesn't find what every object
  // inherits.
  const sudden = Object.hasOwn(ends, data) ? ends[data] : undefined
  if (sudden) {
    const { message, ...change } = sudden
    return { ...answer, ...change, end: { kind: 'refused', key: 0, message } }
  }
  // Only the first piece bears the mark. Once a refusal has begun, what follows is added to it
  // undecoded, until "<end>" has the whole parsed.
  if (answer.refusal || REFUSAL.test(data)) {
    const unauthorised = /^\[needAuthError\]\D*(\d+)/.exec(data)?.[1] ?? answer.unauthorised
    return { ...answer, refusal: answer.refusal + data, unauthorised }
  }

  const text = getBase64DecodeStr(data)
  const isId = data.endsWith('<sid>')
  // Null, not emptiness, tells a written answer: an instruction sets `audio` to "", and from then
  // on the remaining frames, the id among them, are read as spoken ones.
  if (answer.audio !== null || (!isId && isFence(text, 'multi_audio'))) return readSpokenFrame(answer, data)
  // After "<end>" the next frame is the id, with or without its mark: "sid-7<sid>" gives "sid-7".
  if (answer.hasEnded) return { ...answer, end: { kind: 'answered', sid: data.split('<sid>', 1)[0] ?? '' } }
  if (data.startsWith('<replace>')) return { ...answer, text: getBase64DecodeStr(data.slice('<replace>'.length)) }
  return readBlock(answer, text) ?? { ...answer, text: answer.text + text }
}

function readSpokenFrame(answer: LegacyAnswer, data: string): LegacyAnswer {
  const { audio, ...rest } = answer
  const frame = parseMultiAudioFrame(data)
  if (frame.type === 'instruction') return { ...rest, audio: audio ?? '', text: frame.content }
  if (frame.type === 'stream') return { ...rest, audio: (audio ?? '') + readAudioBytes(frame.audio) }
  return { ...rest, audio, end: { kind: 'answered', sid: frame.sid } }
}

/** What follows the marks is JSON, whose text is for the user. */
function readRefusal(refusal: string): LegacyEnd {
  // Without readable JSON there is neither key nor text: the refusal still ends the answer, with
  // the key NaN and an empty message.
  const { key, descr } = parseFields(refusal.slice(refusal.indexOf('{'))) ?? {}
  return { kind: 'refused', key: Number(key), message: firstText(descr) }
}
