/**
 * How both writers spell a text so that it is read as it is, here and by other programs. People read this Markdown, too,
 * so a backslash or a tag is written only in a block that would otherwise be changed.
 */
import MarkdownIt from 'markdown-it'
import { oneLine } from './markdownParts'
import { markdownToHtml } from './markdownToHtml'

export interface Spelling {
  /** Signs of the text itself get a backslash. */
  isEscaped: boolean
  /** Marks are written as tags. */
  hasTags: boolean
}

const PLAIN: Spelling = { isEscaped: false, hasTags: false }
const ESCAPED: Spelling = { isEscaped: true, hasTags: false }
const CERTAIN: Spelling = { isEscaped: true, hasTags: true }

/**
 * The plainest spelling of a block's text that is read as the certain one is.
 * @param isLine it stands in a heading or a cell, where no other block can begin
 */
export function spell(write: (spelling: Spelling) => string, isLine = false): string {
  // blanks before a line would make it code, or hide what it begins with
  const spelt = (spelling: Spelling): string => write(spelling).replace(/^[ \t]+/gm, '')
  const [plain, certain] = [spelt(PLAIN), spelt(CERTAIN)]
  if (plain === certain) return plain
  // with a line end behind it: in the document more may follow
  const read = (text: string): string => {
    const block = isLine ? `# ${oneLine(text)}<br>` : `${text}\n`
    return (markdownToHtml(block) + readElsewhere(block))
      .replaceAll(' data-superscript-notation="true"', '')
      .replaceAll('&#91;', '[')
      .replaceAll('<em><strong>', '<strong><em>')
      .replaceAll('</strong></em>', '</em></strong>')
  }
  const meant = read(certain)
  if (read(plain) === meant) return plain
  const escaped = spelt(ESCAPED)
  return read(escaped) === meant ? escaped : certain
}

const others = new MarkdownIt({ html: true })
/** Few programs know the signs of raised and marked text. All the others show them, which is better than tags. */
const readElsewhere = (text: string): string =>
  others
    .render(text)
    .replace(/<\/?mark>/g, '==')
    .replace(/<\/?sup>/g, '^')
    .replace(/(<\/?)s>/g, '$1del>')

const SIGN = /[\\`*_~^=$|<\]]|\[(?=\S)|&(?=#?\w+;)|!$/g
const BEGINNING = /^([ \t]*)([-+#>]|\d*[.)](?!\S))/gm

export function spellText(text: string, { isEscaped }: Spelling): string {
  if (!isEscaped) return text
  return (
    text
      .replace(SIGN, '\\$&')
      .replace(BEGINNING, (_all, indent: string, mark: string) => `${indent}${mark.slice(0, -1)}\\${mark.at(-1)}`)
      // before a blank "\[" would begin a formula
      .replace(/\[(?!\S)/g, '&#91;')
  )
}

const SIGNS = { strong: '**', em: '*', del: '~~', mark: '==', sup: '^' }
export type MarkTag = keyof typeof SIGNS

/** Blanks go outside: signs hold only right beside their text. */
export function spellMark(tag: MarkTag, text: string, { hasTags }: Spelling): string {
  const [open, close] = hasTags ? [`<${tag}>`, `</${tag}>`] : [SIGNS[tag], SIGNS[tag]]
  return text.replace(/\S(?:.*\S)?/s, (inner) => open + inner + close)
}

/** The round brackets of a link or a picture. */
export function spellTarget(address: string, title: string | null | undefined, { isEscaped }: Spelling): string {
  const spelt = (text: string): string => (isEscaped ? text.replace(/[\\()]|&(?=#?\w+;)/g, '\\$&') : text)
  return `(${spelt(address)}${title ? ` "${spelt(title).replaceAll('"', '&quot;')}"` : ''})`
}

export const spellPicture = (address: string, alt: string | null, title: string | null): string =>
  spell((spelling) => `![${spellText(alt ?? '', spelling)}]${spellTarget(address, title, spelling)}`)
