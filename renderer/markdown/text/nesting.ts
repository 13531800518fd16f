import type { MarkdownIt } from 'markdown-it'
import { changeBlockRule } from './blockRules'

/** Quotes and lists inside each other. The parser leaves out the text of those that are deeper than it may go. */
const DEEPEST = 24

/** Marks of still deeper quotes and lists are text. */
export function limitNesting(markdown: MarkdownIt): void {
  for (const name of ['blockquote', 'list'])
    changeBlockRule(
      markdown,
      name,
      (rule) =>
        (state, ...rest) =>
          state.level < DEEPEST && rule(state, ...rest),
    )
}
