import type { MarkdownIt } from 'markdown-it'

/** Quotes and lists inside each other. The parser leaves out the text of those that are deeper than it may go. */
const DEEPEST = 24

/** Marks of still deeper quotes and lists are text. */
export function limitNesting(markdown: MarkdownIt): void {
  const { ruler } = markdown.block
  for (const name of ['blockquote', 'list']) {
    const rule = ruler.__rules__[ruler.__find__(name)]
    if (!rule) throw new Error(`The parser has no rule for a ${name}`)
    const { fn, alt } = rule
    ruler.at(name, (state, ...rest) => state.level < DEEPEST && fn(state, ...rest), { alt })
  }
}
