import type { Token } from 'markdown-it'

const TAG = /^<(\/?)([a-z][\w-]*)/i
const NEEDS_NO_END = /^(?:br|wbr|hr)$/i
const SHOWS_ADDRESS = /^<(?:img|audio|video|source)\s[^]*src(?:set)?=/i

/** What follows a tag that is explained: "<header>：页眉", "<br> 标签", "<b> is". */
const EXPLAINED =
  /^\s*(?:[:：，、]|标签|元素|标记|是|表示|用于|用来|定义|代表|(?:tags?|elements?|is|are|means|defines)\b)/i
export const isExplained = (after: string): boolean => EXPLAINED.test(after)

/** No line begins so, but sentences go on like this behind a `<br>` of which they speak. */
const GOES_ON = /^[\s:：，、]/

/** "使用<br>标签可以换行", but not "分类：科技<br>标签：教育" */
const isNamed = (before: string, after: string): boolean =>
  /(?:用|写|加|插入|个)\s?$/.test(before) && /^(?:标签|元素)(?![：:])/.test(after)

/** What stands between two tags that are only named: "<ul> 和 </ul>", "<b>...</b>". */
const NAMED_TOGETHER = /^(?:\s+(?:和|与|及|或|到|至|and|or|to)\s+|\.{3}|…+)$/

/** Whether two tags of a kind are only named, though the second ends the first. */
function areOnlyNamed(tokens: readonly Token[], first: number, last: number): boolean {
  const [tag, between] = [tokens[first]?.markup ?? '', tokens[first + 1]]
  if (/^\s/.test(between?.content ?? '') && isExplained(between?.content ?? '')) return true
  if (last - first > 2 || /\s/.test(tag)) return false
  return last - first === 1 || (between?.type === 'text' && NAMED_TOGETHER.test(between.content))
}

/** The tags that stand as HTML, by their places. */
function findPairs(tokens: readonly Token[]): Set<number> {
  const open = new Map<string, number[]>()
  const pairs = new Set<number>()
  for (const [index, { type, markup }] of tokens.entries()) {
    const [, end, name = ''] = (type === 'html_inline' && TAG.exec(markup)) || []
    if (!name) continue
    const kind = name.toLowerCase()
    const places = open.get(kind) ?? []
    open.set(kind, places)
    const first = end ? places.pop() : undefined
    if (!end) places.push(index)
    if (first !== undefined && !areOnlyNamed(tokens, first, index)) pairs.add(first).add(index)
  }
  return pairs
}

/**
 * Makes text of the tags that a sentence speaks of: their ends are missing, and as HTML they would vanish.
 * @param mayGoOn what begins a line may end further down
 */
export function keepSpokenTags(tokens: readonly Token[], mayGoOn: boolean): void {
  if (!tokens.some(({ type }) => type === 'html_inline')) return
  const pairs = findPairs(tokens)
  let beginsLine = mayGoOn
  for (const [index, token] of tokens.entries()) {
    const name = token.type === 'html_inline' ? TAG.exec(token.markup)?.[2] : undefined
    if (!name) {
      beginsLine = mayGoOn && token.type.endsWith('break')
      continue
    }
    const [before = '', after = ''] = [tokens[index - 1], tokens[index + 1]].map((beside) =>
      beside?.type === 'text' ? beside.content : '',
    )
    const mayBeginLine = index > 0 && /^br$/i.test(name) && !GOES_ON.test(after) && !isNamed(before, after)
    const isHtml = beginsLine || NEEDS_NO_END.test(name) || SHOWS_ADDRESS.test(token.markup)
    if (pairs.has(index) || (isHtml && (mayBeginLine || !isExplained(after)))) continue
    Object.assign(token, { type: 'text', content: token.markup })
    beginsLine = false
  }
}
