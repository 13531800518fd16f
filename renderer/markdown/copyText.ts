import { popups } from '../shell/popups'
import { zh } from '../shell/texts/zh'
import { copyFormats } from './copyFormats'
import { PLUGIN_FENCE_KINDS } from './pluginTables'
import type { TextRules } from './text/rules'

const PLUGIN_FENCE = new RegExp(`\`\`\`(?:${PLUGIN_FENCE_KINDS.join('|')})\\n.*\\n\`\`\`\\n`, 'g')

interface CopyOptions extends Pick<TextRules, 'deepReport'> {
  text: string
  successText?: string
}

/** Copies Markdown as it is and, for programs that know HTML, as it looks. */
async function copyMarkdown(text: string, rules?: TextRules): Promise<boolean> {
  const formats: Record<string, string> = { 'text/plain': text }
  try {
    // not every page that copies something draws answers
    const { textToHtml } = await import('./selection/textToHtml')
    formats['text/html'] = textToHtml(text, rules)
  } catch (error) {
    reportError(error) // the text itself can be copied all the same
  }
  return copyFormats(formats)
}

/** Copies an answer without its plugin blocks and says nothing. Answers whether it worked. */
export const copyPureText = (text: string, rules?: TextRules): Promise<boolean> =>
  copyMarkdown(text.replace(PLUGIN_FENCE, ''), rules)

/** Copies an answer without its plugin blocks and tells the user how it went. */
export const copyText = ({ text, successText, ...rules }: CopyOptions): void =>
  void copyPureText(text, rules).then((copied) => tellCopied(copied, successText))

/** Copies an article: there the names of plugin blocks mean nothing. Tells the user how it went. */
export const copyArticle = (text: string, successText?: string): void =>
  void copyMarkdown(text).then((copied) => tellCopied(copied, successText))

/** Copies a text that isn't Markdown, or is copied as its source. Tells the user how it went. */
export const copyWhole = (text: string, successText?: string): boolean =>
  tellCopied(copyFormats({ 'text/plain': text }), successText)

function tellCopied(copied: boolean, successText: string = zh.copyDone): boolean {
  if (copied) void popups.message.info(successText)
  else void popups.message.error('复制失败，请重试')
  return copied
}
