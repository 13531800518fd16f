import type { MarkdownIt } from 'markdown-it'

const MARK = /^\[([ xX])\](?:\s+|$)/

/** Items that begin with "[ ]" or "[x]" get a box in place of their bullet. */
export function taskLists(markdown: MarkdownIt): void {
  markdown.core.ruler.before('inline', 'task_lists', ({ tokens }) => {
    for (const [index, token] of tokens.entries()) {
      const item = tokens[index - 2]
      const mark = token.type === 'inline' && item?.type === 'list_item_open' ? MARK.exec(token.content) : null
      if (!mark || !item) continue
      item.attrSet('class', mark[1] === ' ' ? 'task' : 'task done')
      token.content = token.content.slice(mark[0].length)
    }
  })
}
