import type { MarkdownIt, Token } from 'markdown-it'

/** So many digits have room before the points of every list. */
const USUAL_DIGITS = 2

function numberItems(list: Token, items: readonly Token[]): void {
  const isCounted = items.length > 1 && items.every(({ info }) => info === '1') // a common way to write a list
  let longest = 0
  for (const [index, item] of items.entries()) {
    const before = Number(items[index - 1]?.info)
    if (isCounted) item.info = String(index + 1)
    else if (index > 0 && Number(item.info) !== before + 1) item.attrSet('value', String(Number(item.info)))
    longest = Math.max(longest, item.info.length)
  }
  if (longest > USUAL_DIGITS) list.attrSet('data-digits', String(longest))
}

/** Points of a list keep the numbers that the text gives them, also where some are left out. */
export function listNumbers(markdown: MarkdownIt): void {
  markdown.core.ruler.after('block', 'list_numbers', ({ tokens }) => {
    const lists: { open: Token; items: Token[] }[] = []
    for (const token of tokens) {
      const isList = token.tag === 'ol' || token.tag === 'ul'
      if (isList && token.nesting > 0) lists.push({ open: token, items: [] })
      else if (token.type === 'list_item_open') lists.at(-1)?.items.push(token)
      else if (isList) {
        const list = lists.pop()
        if (list?.open.tag === 'ol') numberItems(list.open, list.items)
      }
    }
  })
}
