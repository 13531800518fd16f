import { type Tag, TaggedText } from '../../chat/TaggedText'

/** A part of an answer; with a tag it is a part of an article. */
export interface TextPart {
  tag?: Tag
  text: string
}

/** Cuts out the tags around the parts of an article. One that is still open holds all that follows. */
export function splitTagged(text: string): TextPart[] {
  if (!/<(abstract|start|title|article|resume|summary)>/i.test(text)) return [{ text }]
  const isHtml = /<details[\s>]/i.test(text)
  const parts: TextPart[] = [{ text: '' }]
  for (const part of new TaggedText().add(text, true)) {
    const last = parts.at(-1)!
    const tag = 'text' in part ? undefined : 'opens' in part ? part.opens : part.closes
    if ('text' in part) last.text += part.text
    else if (tag === 'summary' && isHtml) last.text += 'opens' in part ? '<summary>' : '</summary>'
    else if ('opens' in part) parts.push({ tag, text: '' })
    else if (last.tag === tag) parts.push({ text: '' })
  }
  return parts.filter((part) => part.text.trim())
}

/** @param isComplete nothing more comes: until then a single asterisk at the end may become anything */
export function toMarkdown(text: string, isComplete = true): string {
  return writeMarks(withoutLoneAsterisks(unfoldEscapes(text), isComplete))
}

const FORMULA = String.raw`\$\$[^]{1,2000}?\$\$|\$[^$\n]+\$|\\\([^]{1,2000}?\\\)|\\\[[^]{1,2000}?\\\]`
/** Fences have become code of one line here. */
const SHORT_CODE_OR_FORMULA = new RegExp(
  String.raw`(?<!\x60)(\x60{1,2})(?!\x60)[^\n]*?[^\x60]\1(?!\x60)|${FORMULA}`,
  'g',
)
const CODE_OR_FORMULA = new RegExp(
  String.raw`^ {0,3}(\x60{3,}|~{3,})[^]*?(?:^ {0,3}\1[\x60~]*[ \t]*$|(?![^]))|(?<!\x60)(\x60+)(?!\x60)[^\n]*?[^\x60]\2(?!\x60)|${FORMULA}`,
  'gm',
)

/** Changes the words around code and formulas. */
function changeAround(text: string, kept: RegExp, change: (words: string) => string): string {
  let [changed, from] = ['', 0]
  for (const { 0: part, index } of text.matchAll(kept)) {
    changed += change(text.slice(from, index)) + part
    from = index + part.length
  }
  return changed + change(text.slice(from))
}

/** Some answers arrive with "\n" written out. Where there are real line ends, it means itself. */
function unfoldEscapes(text: string): string {
  if (text.includes('\n') || !/\\[nt]/.test(text)) return text
  return changeAround(text, SHORT_CODE_OR_FORMULA, (words) =>
    words.replaceAll('\\n', '\n').replaceAll('\\t', '\t').replaceAll('\\\\', '\\'),
  )
}

/** Models leave lines with nothing but "*" between paragraphs and before lists. The empty lines before go with them. */
function withoutLoneAsterisks(text: string, isComplete: boolean): string {
  if (!/^[ \t]*\*[ \t]*$/m.test(text)) return text
  const lines = text.split('\n')
  const kept: string[] = []
  let fence = ''
  let isBeforeItem = false
  for (const [at, line] of lines.entries()) {
    const [, marks = ''] = /^ {0,3}(`{3,}|~{3,}|\$\$)/.exec(line) ?? []
    if (marks && (!fence || marks.startsWith(fence))) fence = fence || /^\$\$.*\$\$/.test(line) ? '' : marks
    else if (!fence && line.trim() === '*' && (isComplete || at < lines.length - 1)) {
      while (kept.length > 0 && !kept.at(-1)!.trim()) kept.pop()
      isBeforeItem = true
      continue
    }
    if (isBeforeItem && !line.trim()) {
      kept.push(line)
      continue
    }
    if (isBeforeItem && /^\s*[-+*]/.test(line)) while (kept.length > 0 && !kept.at(-1)!.trim()) kept.pop()
    isBeforeItem = false
    kept.push(line)
  }
  return kept.join('\n')
}

/** The name of a source, and the numbers of what it is taken from. */
const SUPERSET = /［(\^[\d^]*[a-z]\^\d+\^\d+)［(\^\d+)］/gi
const SUPERSCRIPT = /<sup(?:\s+data-number="(\d+)")?\s*>([^<]{0,200})<\/sup>/gi

/** Superscripts that name sources become the marks that Markdown has for them. */
function writeMarks(text: string): string {
  if (!/［\^|<sup/i.test(text)) return text
  return changeAround(text, CODE_OR_FORMULA, (words) =>
    words
      .replace(SUPERSET, (written, first: string, last: string) => marksOf(first + last) ?? written)
      .replace(SUPERSCRIPT, (written, number: string | undefined, content: string) =>
        number ? `[^${number}^]` : (marksOf(content) ?? written),
      ),
  )
}

/** "^1^A^2^3^4": "A" with the marks 1 to 4. */
function marksOf(text: string): string | null {
  const [first, name, ...more] = text
    .replace(/[{}]/g, '')
    .split('^')
    .map((piece) => piece.trim())
    .filter(Boolean)
  if (more.length < 3) return null
  return `**${name}**${[first, ...more.slice(0, 3)].map((number) => `[^${number}^]`).join('')}`
}
