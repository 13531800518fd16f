import markdownIt from 'markdown-it'
import { codeBlocks } from './codeBlocks'
import { emphasisPairs } from './emphasisPairs'
import { footnoteMarks } from './footnoteMarks'
import { allowedHtmlOnly } from './html'
import { imageSourceTags } from './imageSourceTags'
import { formulas } from './math'
import { mediaFences } from './mediaFences'
import { pluginFences } from './pluginFences'
import { posterTable } from './posterTable'
import { keepFootnoteLines } from './references'
import { scrollingTables } from './tables'
import { taskLists } from './taskLists'

/** The Markdown of answers. What differs from answer to answer travels in the parser's environment (`rules.ts`). */
export const markdown = markdownIt({ html: true, breaks: true })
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
  .use(keepFootnoteLines)
  .use(imageSourceTags)
