/** Between these and their neighbours stands an empty line, unless they stand in a list. */
const APART = /^(?:p|h[1-6]|[uo]l|dl|blockquote|pre|table)$/
const LINE = /^(?:li|d[dt]|div|tr|hr|caption)$/

/** Collects text, and knows where it stands in its line. */
class Lines {
  text = ''
  private wanted = 0
  /** Line ends behind the text. At its beginning, and behind the mark of a point, none are needed. */
  private ends = Infinity
  private hasBlank = false

  /** What follows stands so many line ends behind what is there. */
  end(lines: number): void {
    this.wanted = Math.max(this.wanted, lines)
    this.hasBlank = false
  }

  break(): void {
    this.write('')
    this.text += '\n'
    this.ends++
  }

  /** As it is, with its blanks. */
  write(text: string): void {
    for (; this.ends < this.wanted; this.ends++) this.text += '\n'
    this.wanted = 0
    if (this.hasBlank) this.text += ' '
    this.hasBlank = false
    this.text += text
    const ends = /\n*$/.exec(text)![0].length
    this.ends = ends === text.length ? this.ends + ends : ends
  }

  /** Blanks and line ends in it are only blanks. */
  flow(text: string): void {
    const words = text.replace(/[ \t\r\n\f]+/g, ' ')
    if (words.startsWith(' ') && this.ends === 0 && this.wanted === 0) this.hasBlank = true
    if (words === '' || words === ' ') return
    this.write(words.replace(/^ | $/g, ''))
    this.hasBlank = words.endsWith(' ')
  }

  /** What follows stands on the line of the mark, also when it is a paragraph or a table. */
  point(mark: string, writeContent: () => void): void {
    this.write(mark)
    this.ends = Infinity
    writeContent()
    if (this.ends === Infinity) this.ends = 0
  }
}

/** A row is one line. But files put whole texts into cells, too: from three lines on these stay as they are. */
function cellText(cell: Element): string {
  const text = plainText(cell).replace(/^\n+|\n+$/g, '')
  return isOfFile(cell) && /\n[^\n]+\n/.test(text) ? text : text.replace(/\s*\n\s*/g, ' ')
}

const LOWERED = '₀₁₂₃₄₅₆₇₈₉'

/** Figures that stand higher or lower, so that 10⁸ isn't read as 108. Marks of sources have brackets of their own. */
function shifted(element: Element): string {
  const text = plainText(element)
  if (/^(?:[[［【]|(?:st|nd|rd|th)$)/.test(text) || !/[\p{L}\p{N}]/u.test(text)) return text
  // files are full of "CO₂"
  if (element.localName === 'sub' && isOfFile(element) && /^\d+$/.test(text))
    return text.replace(/\d/g, (figure) => LOWERED[Number(figure)]!)
  const mark = element.localName === 'sup' ? '^' : '_'
  if (/\p{N}$/u.test(text) && /^\p{N}/u.test(element.nextSibling?.textContent ?? '')) return `${mark}(${text})`
  return /^(?:[-+−]?(?:\p{L}+|[\p{N}.]+)|\([^()]*\))$/u.test(text) ? mark + text : `${mark}(${text})`
}

function write(parent: Element, lines: Lines, depth = 0): void {
  const isTyped = parent.localName === 'span' || parent.closest('pre') !== null
  for (const node of parent.childNodes) {
    if (node instanceof Text) {
      if (isTyped) lines.write(node.data)
      else lines.flow(node.data)
    } else if (node instanceof HTMLElement) writeElement(node, lines, depth)
  }
}

function writeElement(element: HTMLElement, lines: Lines, depth: number): void {
  const { localName: name } = element
  const gap = APART.test(name) ? (depth > 0 ? 1 : 2) : LINE.test(name) ? 1 : 0
  if (name === 'br') return lines.break()
  if (name === 'sup' || name === 'sub') return lines.flow(shifted(element))
  if (gap) lines.end(gap)
  if (name === 'hr') lines.write('---')
  else if (name === 'tr') lines.write(Array.from(element.children, cellText).join('\t'))
  else if (element instanceof HTMLLIElement) {
    const isNumbered = element.parentElement?.localName === 'ol'
    const mark = isNumbered ? `${element.value}. ` : /^\s*[☐☑]/.test(element.textContent) ? '' : '• '
    lines.point('  '.repeat(Math.max(depth - 1, 0)) + mark, () => write(element, lines, depth))
  } else write(element, lines, depth + (/^[uo]l$/.test(name) ? 1 : 0))
  if (gap) lines.end(gap)
}

const isOfFile = (element: Element): boolean => element.closest('[data-is-file]') !== null

/** What was selected, as programs get it that know no HTML. */
export function plainText(content: Element): string {
  const lines = new Lines()
  // paragraphs of a file stand as close as points of a list
  write(content, lines, isOfFile(content) ? 1 : 0)
  return lines.text
}
