/** What of an answer is read aloud: its text as a person would say it, without marks, code and addresses. */
import markdownIt, { type Token } from 'markdown-it'
import { spokenFormula } from './spokenFormula'

/** A piece of an answer may begin in the middle of a list: its indented lines aren't code. */
const markdown = markdownIt({ html: true, breaks: true }).disable('code')
// only the words of a link are said, wherever it leads
markdown.validateLink = () => true

const CODE = /^[ \t]*(`{3,}|~{3,})[^\n]*(?:\n(?:[\s\S]*?^[ \t]*\1[`~]*[ \t]*$|[\s\S]*)|$)/gm
/** The boxes of a list of tasks. */
const BOX = /^([ \t>]*(?:[-*+]|\d+[.)])[ \t]+)\[[ xX]\](?=\s)/gm
const FOOTNOTE = /\[\^[^\]\n]{1,5}\]/g
const FORMULA = /\$\$([\s\S]+?)\$\$|\\\[([\s\S]+?)\\\]|\\\((.+?)\\\)|\$(?=[^\s$])([^$\n]*[^\s$])\$(?!\d)/g
/** Between figures and Latin letters stars calculate, as in what is shown of an answer. */
const POWER = /(?<=\d)\*\*(?=\d)/g
const PRODUCT = /(?<=[a-z\d])\*(?=[a-z\d])/gi
const ADDRESS = /(?:https?:\/\/|www\.)[^\s\p{Script=Han}，。；！？）】」》]+/gu
const PICTOGRAPH = /\p{Extended_Pictographic}|\p{Regional_Indicator}|\p{Emoji_Modifier}|\uFE0F|\u200D|\u20E3/gu
const SIGNS = /[©®™]/ // pictographs, too, but words of a text

export function spokenText(text: string): string {
  const words = text.replace(CODE, '').replace(BOX, '$1').replace(FOOTNOTE, '').replace(FORMULA, sayFormula)
  const plain = words.replace(POWER, '^').replace(PRODUCT, '×')
  return markdown
    .parse(plain, {})
    .map(sayBlock)
    .join('')
    .replace(ADDRESS, '')
    .replace(PICTOGRAPH, (sign) => (SIGNS.test(sign) ? sign : ''))
    .replace(/\*{2,}|~~|`|[（(]\s*[）)]/g, '')
    .replace(/[ \t]+/g, ' ')
    .replace(/[ ,]*\n\s*/g, '\n')
    .trim()
}

const sayFormula = (_whole: string, ...found: (string | undefined)[]): string =>
  spokenFormula(found.slice(0, 4).find(Boolean) ?? '')

function sayBlock({ type, children, content }: Token): string {
  if (type === 'inline') return (children ?? []).map(sayInline).join('')
  if (type === 'html_block') return `${sayHtml(content)}\n`
  if (type === 'td_close' || type === 'th_close') return ', '
  return /^(?:heading|paragraph|tr|list_item)_close$/.test(type) ? '\n' : ''
}

function sayInline({ type, content }: Token): string {
  if (type === 'softbreak' || type === 'hardbreak') return '\n'
  // names of things belong to the sentence, statements don't
  if (type === 'code_inline') return /^[\p{L}\p{N} ._-]+$/u.test(content) ? content : ''
  return type === 'text' || type === 'text_special' ? content : ''
}

const sayHtml = (html: string): string =>
  html.replace(/<(script|style)[\s\S]*?<\/\1>/gi, '').replace(/<[^>]*>|&\w+;/g, ' ')

/** Cuts a growing answer into pieces that can be said. */
export class GrowingSpeech {
  private rest = ''

  /** What can be said now; often nothing. */
  add(text: string): string {
    this.rest += text
    const cut = lastCut(this.rest)
    const whole = this.rest.slice(0, cut)
    this.rest = this.rest.slice(cut)
    return spokenText(whole)
  }

  end(): string {
    return spokenText(this.rest)
  }
}

/** Where the last line or sentence ends that later text can't change. */
function lastCut(text: string): number {
  let end = 0
  let cut = 0
  let fence = ''
  for (const line of text.split(/(?<=\n)/)) {
    const start = end
    end += line.length
    const mark = /^[ \t]*(`{3,}|~{3,})/.exec(line)?.[1] ?? ''
    if (fence) {
      if (!mark.startsWith(fence)) continue
      fence = ''
    } else if (mark) {
      fence = mark
      continue
    }
    // the rows of a table belong together
    if (/^\s*\|/.test(line)) continue
    const candidate = line.endsWith('\n') ? end : start + sentenceEnd(line)
    if (candidate > start && hasWholeFormulas(text.slice(cut, candidate))) cut = candidate
  }
  return cut
}

const count = (text: string, mark: string): number => text.split(mark).length - 1
const hasWholeFormulas = (text: string): boolean =>
  count(text, '$$') % 2 === 0 && count(text, String.raw`\[`) === count(text, String.raw`\]`)

/** The end of the last sentence in an unfinished line, unless a mark or a link is still open there. */
function sentenceEnd(line: string): number {
  const ends = [...line.matchAll(/[。！？；][”’」』）]*(?=[^”’」』）])|(?:(?<!^\s*\d+)\.|[!?;])\s/g)].map(
    ({ index, 0: mark }) => index + mark.length,
  )
  return ends.findLast((end) => isClosed(line.slice(0, end))) ?? 0
}
const isClosed = (text: string): boolean =>
  count(text, '**') % 2 === 0 && count(text, '`') % 2 === 0 && count(text, '[') === count(text, ']')
