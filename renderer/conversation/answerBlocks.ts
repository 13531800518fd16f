/** Recognises the fenced blocks that arrive inside answers. Some senders wrap the whole text in Base64. */
import { parseWithoutNulls } from '../../shared/nulls'

export const stripHtml = (html: string): string =>
  new DOMParser().parseFromString(html, 'text/html').body.textContent ?? ''

/** The text itself when it is no Base64 of a text. */
export function getBase64DecodeStr(text: string): string {
  try {
    const bytes = Uint8Array.from(atob(text), (character) => character.charCodeAt(0))
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes)
  } catch {
    return text
  }
}

const plain = (text: string, start: string): string => (text.startsWith(start) ? text : getBase64DecodeStr(text))

/** Reads a media block: its type, such as "multi_video", and its content. */
export function transformMultiModal(answer: string): { type: string; data: unknown } | null {
  const [, type, content = ''] = /^```([^\n]+)\n([^]*)$/.exec(plain(answer, '```multi')) ?? []
  if (!type) return null
  try {
    return { type: type.trim(), data: parseWithoutNulls(content.trim().replace(/```$/, '')) }
  } catch {
    return null
  }
}

/** The figure of a "taskCompletion" block. */
export const getPercent = (answer: string): string =>
  plain(answer, '```taskCompletion').replace(/`|taskCompletion|\s/g, '')

const TRACES =
  /^```(searchSource|ragAudio|ragVideo|ragDoc|ragImage|zdmSource|ragMultiTrace|fileMultiTrace|memorySource|memoryExtraction)/

/** False for blocks that tell where an answer comes from. */
export const judgeIsTraceInfo = (answer: string): boolean => !TRACES.test(answer)

/** The sources that a text cites by footnotes like [^3]. */
export const getCiteSource = <T extends { id?: number | string }>(text: string, sources: readonly T[]): T[] =>
  sources.filter(({ id }) => id !== undefined && text.includes(`[^${id}]`))

/** False when something in the text looks like an address; "1.5" does too. */
export const hasNoUrl = (text: string): boolean => !/[a-z\d-]\.[a-z\d.-]/i.test(text)
