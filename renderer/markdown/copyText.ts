import { popups } from '../shell/popups'
import { zh } from '../shell/texts/zh'
import { copyFormats } from './copyFormats'
import { PLUGIN_FENCE_KINDS } from './pluginTables'

const PLUGIN_FENCE = new RegExp(`\`\`\`(?:${PLUGIN_FENCE_KINDS.join('|')})\\n.*\\n\`\`\`\\n`, 'g')

interface CopyOptions {
  text: string
  /** False: on one line. */
  origin?: boolean
}

/** Copies an answer without its plugin blocks and says nothing. Answers whether it worked. */
export function copyPureText({ text, origin = true }: CopyOptions): boolean {
  const plain = text.replace(PLUGIN_FENCE, '')
  const copied = origin ? plain : plain.replace(/[\r\n]/g, '')
  return copyFormats({ 'text/plain': copied })
}

/** Copies an answer without its plugin blocks and tells the user how it went. */
export const copyText = ({ successText, ...options }: CopyOptions & { successText?: string }): boolean =>
  tellCopied(copyPureText(options), successText)

/** Copies a text as it is, such as a document: there the names of plugin blocks mean nothing. Tells the user how it went. */
export const copyWhole = (text: string, successText?: string): boolean =>
  tellCopied(copyFormats({ 'text/plain': text }), successText)

function tellCopied(copied: boolean, successText: string = zh.copyDone): boolean {
  if (copied) void popups.message.info(successText)
  else void popups.message.error('复制失败，请重试')
  return copied
}
