import markdownIt, { type Env, type Token } from 'markdown-it'
import { addresses, keepBrackets } from './addresses'
import { codeBlocks } from './codeBlocks'
import { emphasisPairs } from './emphasisPairs'
import { footnoteMarks } from './footnoteMarks'
import { allowedHtmlOnly } from './html'
import { imageSourceTags } from './imageSourceTags'
import { listNumbers } from './listNumbers'
import { breakLongRuns } from './longRuns'
import { formulas } from './math'
import { mediaFences } from './mediaFences'
import { limitNesting } from './nesting'
import { plainLines } from './plainLines'
import { plainWords } from './plainWords'
import { pluginFences } from './pluginFences'
import { posterTable } from './posterTable'
import { rulesOf } from './rules'
import { tables } from './tables'
import { keepSpokenTags } from './spokenTags'
import { taskLists } from './taskLists'
import { joinLines } from './wrappedLines'

/** The Markdown of answers. What differs from answer to answer travels in the parser's environment (`rules.ts`). */
const markdown = markdownIt({ html: true, breaks: true, maxNesting: 28 })
  .use(allowedHtmlOnly)
  .use(formulas)
  .use(plainWords)
  .use(emphasisPairs)
  .use(codeBlocks)
  .use(pluginFences)
  .use(mediaFences) // asked before the plugins, which come before ordinary code
  .use(tables)
  .use(posterTable)
  .use(listNumbers)
  .use(taskLists)
  .use(footnoteMarks)
  .use(plainLines)
  .use(limitNesting)
  .use(addresses)
  .use(imageSourceTags)
  .use(breakLongRuns)

// Blocks are read first, and the text in them when it is drawn: only then are all link targets known.
markdown.core.ruler.disable(['strip_references', 'inline', 'text_join'])
markdown.inline.ruler2.before('fragments_join', 'plain_text', ({ tokens }) => {
  for (const token of tokens) if (token.type === 'text_special') token.type = 'text'
})

/** As links and their targets find each other. */
export const normalizeLabel = markdown.utils.normalizeReference

/** The blocks of a text, those of link targets too. The text in them isn't read yet. */
export const readBlocks = (text: string, env: Env): Token[] => markdown.parse(text, env)

/** The HTML of some blocks. */
export function blockHtml(tokens: Token[], env: Env): string {
  const { isFile, isWrapped = false } = rulesOf(env)
  for (const [index, token] of tokens.entries()) {
    if (token.type !== 'inline') continue
    const text = isFile ? joinLines(token.content, isWrapped) : token.content
    markdown.inline.parse(text, markdown, env, (token.children = []))
    const before = tokens[index - 1]
    keepSpokenTags(token.children, before?.type === 'paragraph_open' && before.level === 0)
    keepBrackets(token.children)
  }
  return markdown.renderer.render(tokens, markdown.options, env)
}
