import { analyse } from 'chardet'
import { finish, type Steps } from './office/Turn'
import { readPieces } from './readBytes'

/** Texts come in UTF-8 or UTF-16. Of the first the decoder throws a `TypeError` where it is something else. */
function decoderFor([first, second]: Uint8Array): TextDecoder {
  if (first === 0xff && second === 0xfe) return new TextDecoder('utf-16le')
  if (first === 0xfe && second === 0xff) return new TextDecoder('utf-16be')
  return new TextDecoder('utf-8', { fatal: true })
}

const GAP = '\ufffd'
/** In letters: so much on each side of the first gap tells enough. */
const AROUND = 10_000

/** A few damaged letters make it no other encoding: read as UTF-8, those of others are gaps for the most part, though 女 is a letter there, too. */
function isMostlySound(text: string): boolean {
  const at = text.indexOf(GAP)
  // oxlint-disable-next-line no-control-regex -- plain letters are the same in most encodings
  const letters = text.slice(Math.max(0, at - AROUND), at + AROUND).replaceAll(/[\0-\x7f]/g, '')
  return letters.replaceAll(GAP, '').length >= (letters.length * 2) / 3
}

/** For what isn't UTF-8 and has no mark: UTF-16, where a line end has an empty byte, or a national encoding. */
function olderDecoder(beginning: Uint8Array): TextDecoder {
  const hasPair = (first: number, second: number): boolean =>
    beginning.some((byte, at) => at % 2 === 0 && byte === first && beginning[at + 1] === second)
  if (hasPair(LINE_END, 0)) return new TextDecoder('utf-16le')
  return new TextDecoder(hasPair(0, LINE_END) ? 'utf-16be' : nationalEncoding(beginning))
}

const LINE_END = 0x0a
/** In bytes: has a line end in nearly every text, and tells its language. More would hold the page up. */
const BEGINNING = 20_000

const CHINESE = 'gb18030'
/** Bytes above 127: of fewer nobody can tell the language. */
const ENOUGH = 40
/** In percent. Lists of Chinese names reach 62 as other texts, and 90 as Korean ones, which themselves have 100. */
const certainty = (encoding: string): number => (encoding === 'EUC-KR' ? 90 : 70)

/** Chinese texts may hold rare names only, or half letters where cells were cut off: whatever isn't surely another language is one. */
function nationalEncoding(beginning: Uint8Array): string {
  if (beginning.filter((byte) => byte > 127).length < ENOUGH || isCommonChinese(beginning)) return CHINESE
  // Unicode was looked for, and the others have no decoder
  const guesses = analyse(beginning).filter(({ name }) => !/^(UTF|ISO-2022)/.test(name))
  const [best] = guesses
  const chinese = guesses.find(({ name }) => name === 'GB18030')
  if (!best || best.confidence <= (chinese?.confidence ?? 0)) return CHINESE
  const isCertain = best.confidence > certainty(best.name)
  return isCertain || isMostlySmall(new TextDecoder(best.name).decode(beginning)) ? best.name : CHINESE
}

/** Short lists may seem Korean. But most of their letters stand where the common Chinese ones do, and some where Korean has no syllables. */
function isCommonChinese(beginning: Uint8Array): boolean {
  let [letters, common, beyondKorean] = [0, 0, 0]
  for (let at = 0; at < beginning.length; at++) {
    const first = beginning[at]!
    if (first < 0x80) continue
    const second = beginning[++at] ?? 0
    if (second < 0x40) return false // words end so where a byte is a letter
    if (first >= 0xa1 && first <= 0xa3) continue // signs
    letters++
    if (first >= 0xb0 && first <= 0xd7 && second >= 0xa1) common++
    if (first > 0xc8) beyondKorean++
  }
  return common >= letters * 0.85 && beyondKorean >= letters * 0.1
}

/** Alphabets with a byte for each letter are never guessed with certainty, but most of their letters are small ones. */
function isMostlySmall(text: string): boolean {
  // oxlint-disable-next-line no-control-regex -- plain letters are the same in most encodings
  const letters = text.replaceAll(/[\0-\x7f]/g, '')
  return letters.replaceAll(/\P{Ll}/gu, '').length > letters.length * 0.7
}

/** Older programs on the Mac end lines in a way that nothing here knows. @param texts the pieces of one */
const withKnownLineEnds = (texts: string[]): string[] =>
  texts.some((text) => text.includes('\r')) && !texts.some((text) => text.includes('\n'))
    ? texts.map((text) => text.replaceAll('\r', '\n'))
    : texts

/** In bytes. */
const STEP = 512 * 1024

function* decode(data: Uint8Array, decoder: TextDecoder): Steps<string> {
  let text = ''
  for (let at = 0; at < data.length; at += STEP) {
    text += decoder.decode(data.subarray(at, at + STEP), { stream: true })
    yield
  }
  return text + decoder.decode()
}

export function* decodeInSteps(data: Uint8Array): Steps<string> {
  try {
    return yield* decode(data, decoderFor(data))
  } catch {
    const text = yield* decode(data, new TextDecoder())
    return isMostlySound(text) ? text : yield* decode(data, olderDecoder(data.subarray(0, BEGINNING)))
  }
}

export const decodeText = (data: Uint8Array): string => withKnownLineEnds([finish(decodeInSteps(data))])[0]!

/** In pieces: to join a long text holds the page up, and so does to search in what was joined. */
export async function readTexts(file: Blob, signal: AbortSignal): Promise<string[]> {
  const read = async (decoder: TextDecoder): Promise<string[]> => {
    const texts: string[] = []
    for await (const piece of readPieces(file, signal)) texts.push(decoder.decode(piece, { stream: true }))
    const end = decoder.decode()
    if (end) texts.push((texts.pop() ?? '') + end)
    return withKnownLineEnds(texts)
  }
  const beginning = new Uint8Array(await file.slice(0, BEGINNING).arrayBuffer())
  try {
    return await read(decoderFor(beginning))
  } catch (error) {
    if (!(error instanceof TypeError)) throw error
    const texts = await read(new TextDecoder())
    const isSound = isMostlySound(texts.find((text) => text.includes(GAP)) ?? '')
    return isSound ? texts : read(olderDecoder(beginning))
  }
}
