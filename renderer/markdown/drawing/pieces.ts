/** What laying out costs: a character of text, an element, a formula and each of its characters. */
const TEXT = 3
const ELEMENT = 20
const FORMULA = 200
const TEX = 100

/** Blocks up to this weight stay whole; the browser needs some 30 ms for them. */
const LONG = 120_000
const PIECE = 30_000
/** What is drawn of them in one block; others show their source. On one screen more would hold up the page. */
const MOST_FORMULAS = 2000
const LONGEST_TEXT = PIECE / TEXT

const TAG_OR_TEXT = /<(\/?)([a-z][\w-]*)((?:"[^"]*"|'[^']*'|[^'">])*)>|<?[^<]+/gi
const EMPTY = /^(?:area|base|br|col|embed|hr|img|input|link|meta|source|track|wbr)$/
/** Elements behind which a cut can't be seen. */
const ENDS_LINE = /^(?:br|p|li|tr|h[1-6]|hr|pre|div|blockquote|table|ul|ol|dl|dd)$/
/** They end where the next one of their kind begins. */
const ENDED_BY: Record<string, RegExp> = {
  p: /^p$/,
  li: /^li$/,
  dt: /^d[td]$/,
  dd: /^d[td]$/,
  td: /^t[dh]$/,
  th: /^t[dh]$/,
  tr: /^t[dhr]$/,
}

interface Open {
  name: string
  attributes: string
  /** The number of a list's last item so far. */
  number: number
}

/** The number that a list begins with, or an item has. */
const NUMBER = /\s(?:start|value)="(\d+)"/

/** Begins an element anew: numbers go on, and what was folded isn't folded twice. */
function reopen({ name, attributes, number }: Open, inner: Open | undefined): string {
  const others = attributes.replace(/\s(?:data-continues|start|value|open)="[^"]*"/g, '')
  const start = name === 'ol' ? ` start="${number + (inner?.name === 'li' ? 0 : 1)}"` : ''
  const tag = `<${name}${start}${others} data-continues="true">`
  return name === 'details' ? `${tag.replace('>', ' open>')}<summary></summary>` : tag
}

const SENTENCE = /^[^]{0,500}?(?:[。！？]|[.!?] )/

/** The text in parts that end with a sentence, or at least with a word, if there is one. */
function cutText(text: string): string[] {
  const parts: string[] = []
  let rest = text
  while (rest.length > LONGEST_TEXT) {
    const most = rest.slice(0, LONGEST_TEXT).replace(/&[#\w]*$|[\ud800-\udbff]$/, '')
    const end = [/^[^]*(?:[。！？\n]|[.!?] )/, /^[^]*[\s，、；]/].map((ending) => ending.exec(most)?.[0].length ?? 0)
    const length = end.find((place) => place > LONGEST_TEXT / 2) ?? most.length
    parts.push(rest.slice(0, length))
    rest = rest.slice(length)
  }
  return [...parts, rest]
}

const PLACE = /\sdata-(formula|code)=/

class Cutter {
  readonly pieces: string[] = []
  total = 0
  private readonly open: Open[] = []
  private piece = ''
  private weight = 0
  private isBehindLine = false
  private formulas = 0
  /** Formulas and code are filled in later, as a whole. */
  private place: { name: string; kind: string } | undefined

  begin(tag: string, name: string, attributes: string): void {
    this.cutIfHeavy()
    while (ENDED_BY[name]?.test(this.open.at(-1)?.name ?? '')) this.open.pop()
    const list = this.open.at(-1)
    if (name === 'li' && list) list.number = Number(NUMBER.exec(attributes)?.[1] ?? list.number + 1)
    const isEmpty = EMPTY.test(name)
    if (!isEmpty)
      this.open.push({ name, attributes, number: name === 'ol' ? Number(NUMBER.exec(attributes)?.[1] ?? 1) - 1 : 0 })
    const kind = PLACE.exec(attributes)?.[1]
    if (kind === 'formula' && ++this.formulas > MOST_FORMULAS)
      return this.add(`<${name} class="formula-error">`, ELEMENT)
    if (kind) this.place = { name, kind }
    this.add(tag, tag.length + ELEMENT + (kind === 'formula' ? FORMULA : 0))
    this.isBehindLine = isEmpty && ENDS_LINE.test(name)
  }

  end(tag: string, name: string): void {
    const depth = this.open.findLastIndex((element) => element.name === name)
    if (depth >= 0) this.open.length = depth
    if (name === this.place?.name) this.place = undefined
    this.add(tag, tag.length)
    this.isBehindLine = ENDS_LINE.test(name)
  }

  write(text: string): void {
    if (this.place) return this.add(text, this.place.kind === 'formula' ? text.length * TEX : 0)
    const sentence = this.weight < PIECE ? undefined : SENTENCE.exec(text)?.[0]
    if (sentence) {
      this.add(sentence, sentence.length * TEXT)
      this.cut()
    } else this.cutIfHeavy()
    for (const [index, part] of cutText(text.slice(sentence?.length)).entries()) {
      if (index > 0) this.cut()
      this.add(part, part.length * TEXT)
    }
    if (text.trim()) this.isBehindLine = false
  }

  cut(): void {
    const ends = this.open.map(({ name }) => `</${name}>`).toReversed()
    this.pieces.push(this.piece + ends.join(''))
    this.piece = this.open.map((element, depth) => reopen(element, this.open[depth + 1])).join('')
    this.weight = 0
  }

  /** A cut behind a line can't be seen. */
  private cutIfHeavy(): void {
    if (this.weight >= (this.isBehindLine ? PIECE : 2 * PIECE)) this.cut()
  }

  private add(html: string, weight: number): void {
    this.piece += html
    this.weight += weight
    this.total += weight
  }
}

/**
 * Cuts the HTML of a huge block into pieces that can be drawn one after the other, and are laid out only when they are
 * seen. What is open at a cut is closed there and opened again behind it. Answers nothing for ordinary blocks.
 */
export function toPieces(html: string): string[] {
  if (html.length * TEX < LONG) return []
  const cutter = new Cutter()
  for (const [part, end, name = '', attributes = ''] of html.matchAll(TAG_OR_TEXT)) {
    if (!name) cutter.write(part)
    else if (end) cutter.end(part, name.toLowerCase())
    else cutter.begin(part, name.toLowerCase(), attributes)
  }
  if (cutter.total < LONG) return []
  cutter.cut()
  return cutter.pieces
}

const CHARACTERS_IN_LINE = 45

/** Roughly how many lines some HTML will fill: the scroll bar shouldn't jump when a piece is laid out. */
export function countLines(html: string): number {
  const lineEnds = html.match(/<br>|<\/(?:p|li|tr|h[1-6])>/g)?.length ?? 0
  return Math.ceil(lineEnds + html.replace(/<[^>]*>/g, '').length / CHARACTERS_IN_LINE)
}
