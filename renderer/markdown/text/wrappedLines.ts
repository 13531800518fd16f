import { max } from 'lodash-es'

/** Letters and marks of languages that put no blanks between words. */
const UNSPACED = String.raw`[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\u3000-\u303f\uff00-\uffef]`
const ALL_UNSPACED = new RegExp(UNSPACED, 'gu')
const UNSPACED_END = new RegExp(`${UNSPACED}[*_~]*$`, 'u')
const UNSPACED_BEGINNING = new RegExp(`^[*_~]*${UNSPACED}`, 'u')

/** In an editor, where they are as wide as two others. */
const widthOf = (line: string): number => line.length + (line.match(ALL_UNSPACED)?.length ?? 0)
const isFull = (line: string): boolean => widthOf(line) >= 50 && widthOf(line) <= 120

const CODE = /^ *(```|~~~)[^]*?^ *\1/gm
const ENDED_IN_SENTENCE = /^.{50,120}\r?\n[ \t>]*\p{Ll}/mu
const HAN = String.raw`\p{Script=Han}`
const TWO_ENDED_IN_SENTENCE = new RegExp(`^(.{24,60}${HAN})\\r?\\n(?=(${HAN}.{23,59}${HAN})\\r?\\n${HAN})`, 'gmu')

const PARAGRAPH_END = /\n\s*\n|\n(?=\s*(?:[-*+]|#+|\d+[.)])\s)/
/** Marks and notes may follow: "。**", "。[^1]". It is looked for from the end: forwards, a long row of stops takes minutes. */
const STOP = /$(?<=[。！？…]\P{Script=Han}*)/u

/**
 * Whether an editor has ended the lines of a file. Those of Chinese letters are equally long then. Two notes may be, too, by
 * chance, but they end without a full stop.
 */
export function hasWrappedLines(file: string): boolean {
  const text = file.replaceAll(CODE, '')
  const sentences = text.split(PARAGRAPH_END).filter((paragraph) => STOP.test(paragraph))
  const chinese = sentences.flatMap((paragraph) =>
    Array.from(paragraph.matchAll(TWO_ENDED_IN_SENTENCE), ([, line = '', next = '']) => [line, next].map(widthOf)),
  )
  return ENDED_IN_SENTENCE.test(text) || chinese.some(([width = 0, next = 0]) => Math.abs(width - next) <= 2)
}

const ENDED_ON_PURPOSE = /(?: {2}|\\)$/
const PICTURE = /^(?:\[?!\[|<(?:a|img)\b)/
/** Lines of poems often begin with small letters, too, but end with a comma. */
const ENDED_IN_CLAUSE = /[^,;.!?\s]\s*\n *\p{Ll}/u
/** "Author: Ann", "09:00 Coffee", "[1] A source" */
const NAMED = /^[^\p{L}\d]{0,3}(?:\d|[\p{L}\d_./-]+(?: [\p{L}\d_./-]+){0,3}[^\p{L}\d]{0,2}[:：])/u

/** No editor ends a line within a link or code. */
const FIRST_WORD = /^(?:(?:!?\[[^[\]]*\]\([^()]*\)|`[^`]*`|[!-~])+|.?)/u
const firstWord = (line: string): string => FIRST_WORD.exec(line)![0]

/** Editors end lines of Chinese letters where the next word has no room, people where a thing ends. */
function areFull(lines: readonly string[]): boolean {
  // a long address has no room anywhere
  const widest = max(lines.filter((line) => firstWord(line) !== line).map(widthOf)) ?? 0
  // the first may have been indented, and no line begins with a comma
  return lines.slice(1).every((line, above) => widthOf(lines[above]! + firstWord(line)) >= widest - 4)
}

/**
 * Lets the lines of a file's paragraph go on, if an editor has ended them. Short lines are meant, such as those of an address or
 * a poem, and those that begin with a name or a number each. Pictures stand in a row in any case.
 */
export function joinLines(text: string, isWrapped: boolean): string {
  const lines = text.split(/\n\s*/)
  const [first = '', ...others] = lines
  const isParagraph =
    isWrapped &&
    ([first, ...others.slice(0, -1)].some(isFull) || ENDED_IN_CLAUSE.test(text)) &&
    (!/\p{Script=Han}/u.test(text) || areFull(lines))
  let above = first
  let joined = first
  for (const line of others) {
    const both = (sign: RegExp): boolean => sign.test(above) && sign.test(line)
    const goesOn = !ENDED_ON_PURPOSE.test(above) && (both(PICTURE) || (isParagraph && !both(NAMED)))
    const isWord = UNSPACED_END.test(above) && UNSPACED_BEGINNING.test(line)
    joined += `${goesOn ? (isWord ? '' : ' ') : '\n'}${line}`
    above = line
  }
  return joined
}
