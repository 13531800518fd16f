import type { MarkdownIt } from 'markdown-it'

/** Leaves lines like "[^1]: source" in the text: the marks of answers aren't link targets, and would take it with them. */
export function keepFootnoteLines(markdown: MarkdownIt): void {
  const { ruler } = markdown.block
  const reference = ruler.__rules__[ruler.__find__('reference')]?.fn
  if (!reference) throw new Error('The parser has no rule for link targets')
  ruler.at('reference', (state, start, end, silent) => {
    const begin = (state.bMarks[start] ?? 0) + (state.tShift[start] ?? 0)
    return !state.src.startsWith('[^', begin) && reference(state, start, end, silent)
  })
}
