import type { Token } from 'markdown-it'

const TAG = /^<(\/?)([a-z][\w-]*)/i
const NEEDS_NO_END = /^(?:br|wbr|hr)$/i
const SHOWS_ADDRESS = /^<(?:img|audio|video|source)\s[^]*src(?:set)?=/i

/** What follows a tag that is explained: "<header>：页眉", "<br> 标签", "<b> is". */
const EXPLAINED =
  /^[^\S\n]*(?:[:：，、]|标签|元素|标记|是|表示|用于|用来|定义|代表|(?:tags?|elements?|is|are|means|defines)\b)/i
export const isExplained = (after: string): boolean => EXPLAINED.test(after)

/** No line begins so, but sentences go on like this behind a `<br>` of which they speak. */
const GOES_ON = /^[\s:：，、]/

/** "使用<br>标签可以换行", but not "分类：科技<br>标签：教育" */
const isNamed = (before: string, after: string): boolean =>
  /(?:用|写|加|插入|个)\s?$/.test(before) && /^(?:标签|元素)(?![：:])/.test(after)

/** What stands between two tags that are only named: "<ul> 和 </ul>", "<b>...</b>". */
const NAMED_TOGETHER = /^(?:\s+(?:和|与|及|或|到|至|and|or|to)\s+|\.{3}|…+)$/

/** A tag, or what stands between two of them: words, a line end, or "" for anything else. */
export interface Piece {
  text: string
  isTag: boolean
}

/** Any word may be underlined or coloured, with the blanks beside it: "He <u> is </u> late." */
const HOLDS_ANY = /^<(?:u|\w+\s+style=.*)>$/is

/** Whether two tags of a kind are only named, though the second ends the first. */
function areOnlyNamed(pieces: readonly Piece[], first: number, last: number): boolean {
  const [tag, between] = [pieces[first]!.text, pieces[first + 1]!.text]
  if (/^\s/.test(between) && isExplained(between) && !HOLDS_ANY.test(tag)) return true
  if (last - first > 2 || /\s/.test(tag)) return false
  return last - first === 1 || NAMED_TOGETHER.test(between)
}

/** The tags that stand as HTML, by their places. */
function findPairs(pieces: readonly Piece[]): Set<number> {
  const open = new Map<string, number[]>()
  const pairs = new Set<number>()
  for (const [index, { text, isTag }] of pieces.entries()) {
    const [, end, name = ''] = (isTag && TAG.exec(text)) || []
    if (!name) continue
    const kind = name.toLowerCase()
    const places = open.get(kind) ?? []
    open.set(kind, places)
    const first = end ? places.pop() : undefined
    if (!end) places.push(index)
    if (first !== undefined && !areOnlyNamed(pieces, first, index)) pairs.add(first).add(index)
  }
  return pairs
}

/**
 * Finds the tags that a sentence speaks of: their ends are missing, and as HTML they would vanish.
 * @param mayGoOn what begins a line may end further down
 */
export function findSpokenTags<P extends Piece>(pieces: readonly P[], mayGoOn = false): P[] {
  const pairs = findPairs(pieces)
  const wordsAt = (place: number): string => (pieces[place]?.isTag === false ? pieces[place].text : '')
  let beginsLine = mayGoOn
  return pieces.filter(({ text, isTag }, index) => {
    const name = isTag ? TAG.exec(text)?.[2] : undefined
    if (!name) {
      beginsLine = mayGoOn && text === '\n'
      return false
    }
    const [before, after] = [wordsAt(index - 1), wordsAt(index + 1)]
    const mayBeginLine = index > 0 && /^br$/i.test(name) && !GOES_ON.test(after) && !isNamed(before, after)
    const isHtml = beginsLine || NEEDS_NO_END.test(name) || SHOWS_ADDRESS.test(text)
    if (pairs.has(index) || (isHtml && (mayBeginLine || !isExplained(after)))) return false
    beginsLine = false
    return true
  })
}

/** Makes text of the tags that a sentence speaks of. */
export function keepSpokenTags(tokens: readonly Token[], mayGoOn: boolean): void {
  if (!tokens.some(({ type }) => type === 'html_inline')) return
  const pieces = tokens.map((token) => {
    const { type, markup, content } = token
    const isTag = type === 'html_inline'
    return { token, isTag, text: isTag ? markup : type === 'text' ? content : type.endsWith('break') ? '\n' : '' }
  })
  for (const { token, text } of findSpokenTags(pieces, mayGoOn)) Object.assign(token, { type: 'text', content: text })
}
