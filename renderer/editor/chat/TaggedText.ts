/** Around the parts of an answer that holds an article. */
export type Tag = 'abstract' | 'start' | 'title' | 'article' | 'resume' | 'summary'

export type Part = { text: string } | { opens: Tag } | { closes: Tag }

const TAG = /^<(\/?)(abstract|start|title|article|resume|summary)>/i
const TAGS = ['abstract', 'start', 'title', 'article', 'resume', 'summary'].flatMap((tag) => [`<${tag}>`, `</${tag}>`])
/** Fewer letters may be a comparison. */
const CERTAIN = /^<(?:\/|[a-z]{3})/i
const FENCE = /^ {0,3}(`{3,}|~{3,}(?!~))([^`\n]*)(\n|$)/
/** The beginning of a line that may still become a fence. */
const FENCE_BEGINS = /^ {0,3}(`{1,2}|~{1,2})?$/

/**
 * Finds the tags in a text that comes in pieces. What may still become a tag is held back, and in code there are none.
 */
export class TaggedText {
  /** What can't be decided yet. */
  private rest = ''
  private isLineStart = true
  /** The marks that opened the code around the text. */
  private fence = ''

  /** In code that may never end. */
  get isInCode(): boolean {
    return this.fence !== ''
  }

  constructor(private readonly knowsCode = true) {}

  /** @param isEnd nothing more comes: nothing is held back, but for a tag that was broken off */
  add(piece: string, isEnd = false): Part[] {
    const parts: Part[] = []
    const text = this.rest + piece
    let [from, at] = [0, 0]
    const flush = (): void => {
      if (at > from) parts.push({ text: text.slice(from, at) })
    }
    while (at < text.length) {
      const step = this.step(text.slice(at, endOfLine(text, at)), isEnd)
      if (step === 'wait') break
      if (typeof step === 'object') {
        flush()
        parts.push(step.part)
        from = at += step.length
      } else at += step
      this.isLineStart = text[at - 1] === '\n' || (typeof step === 'object' && this.isLineStart)
    }
    flush()
    this.rest = text.slice(at)
    return parts
  }

  /** How many characters of the line are plain text, or the tag that it begins with. */
  private step(line: string, isEnd: boolean): number | 'wait' | { part: Part; length: number } {
    const isWhole = isEnd || line.endsWith('\n')
    if (this.knowsCode && this.isLineStart) {
      const [, marks = '', info = ''] = FENCE.exec(line) ?? []
      const ends = this.fence && marks.startsWith(this.fence) && !info.trim()
      if ((marks && (!this.fence || ends)) || FENCE_BEGINS.test(line)) {
        if (!isWhole) return 'wait'
        if (marks) this.fence = ends ? '' : marks
        if (marks) return line.length
      }
    }
    if (this.fence) return line.length
    const special = line.search(this.knowsCode ? /[`<]/ : /</)
    if (special !== 0) return special < 0 ? line.length : special

    const [marks] = /^`+/.exec(line) ?? []
    if (marks) {
      const code = new RegExp(`^${marks}(?!\`).*?[^\`]${marks}(?!\`)`).exec(line)
      // the last mark of a piece may have more behind it
      if (code && (isWhole || code[0].length < line.length)) return code[0].length
      return isWhole ? marks.length : 'wait'
    }
    const [whole = '', closes, name = ''] = TAG.exec(line) ?? []
    const tag = name.toLowerCase() as Tag
    if (whole) return { part: closes ? { closes: tag } : { opens: tag }, length: whole.length }
    const isBrokenOff = isEnd && CERTAIN.test(line)
    const mayBecomeTag = (!isWhole || isBrokenOff) && TAGS.some((known) => known.startsWith(line.toLowerCase()))
    return mayBecomeTag ? 'wait' : 1
  }
}

function endOfLine(text: string, from: number): number {
  const end = text.indexOf('\n', from)
  return end < 0 ? text.length : end + 1
}
