import markdownIt, { type Env, type Token } from 'markdown-it'
import { codeBlocks } from './codeBlocks'
import { emphasisPairs } from './emphasisPairs'
import { footnoteMarks } from './footnoteMarks'
import { allowedHtmlOnly } from './html'
import { imageSourceTags } from './imageSourceTags'
import { breakLongRuns } from './longRuns'
import { formulas } from './math'
import { mediaFences } from './mediaFences'
import { limitNesting } from './nesting'
import { pluginFences } from './pluginFences'
import { posterTable } from './posterTable'
import { keepFootnoteLines } from './references'
import { scrollingTables } from './tables'
import { taskLists } from './taskLists'

/** The Markdown of answers. What differs from answer to answer travels in the parser's environment (`rules.ts`). */
const markdown = markdownIt({ html: true, breaks: true, maxNesting: 28 })
  .use(allowedHtmlOnly)
  .use(formulas)
  .use(emphasisPairs)
  .use(codeBlocks)
  .use(pluginFences)
  .use(mediaFences) // asked before the plugins, which come before ordinary code
  .use(scrollingTables)
  .use(posterTable)
  .use(taskLists)
  .use(footnoteMarks)
  .use(limitNesting)
  .use(keepFootnoteLines)
  .use(imageSourceTags)
  .use(breakLongRuns)

// Blocks are read first, and the text in them when it is drawn: only then are all link targets known.
markdown.core.ruler.disable(['strip_references', 'inline', 'text_join'])
markdown.inline.ruler2.before('fragments_join', 'plain_text', ({ tokens }) => {
  for (const token of tokens) if (token.type === 'text_special') token.type = 'text'
})

/** The blocks of a text, those of link targets too. The text in them isn't read yet. */
export const readBlocks = (text: string, env: Env): Token[] => markdown.parse(text, env)

/** The HTML of some blocks. */
export function blockHtml(tokens: Token[], env: Env): string {
  for (const token of tokens)
    if (token.type === 'inline') markdown.inline.parse(token.content, markdown, env, (token.children = []))
  return markdown.renderer.render(tokens, markdown.options, env)
}
