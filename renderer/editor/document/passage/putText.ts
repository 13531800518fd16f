import { Fragment, type Node, Slice } from '@tiptap/pm/model'
import { canSplit, type Transform } from '@tiptap/pm/transform'
import { groupBy } from 'lodash-es'
import { markdownBlocks } from '../writing/readBlocks'
import { type Place, placesIn, type Range, rangeOf } from './places'
import { putApart } from './putApart'

/** Characters. */
const LONGEST_TITLE = 50
const SENTENCE_END = /。|\.$/
const FENCED = /^(`{3,}|~{3,}).*\n([^]*?)\n\1$/

/**
 * Puts Markdown in place of the text of a range, or at its end when it has none. Pictures, tables and code within the
 * range stay. Answers where the new text stands.
 * @param isOwn its paragraphs don't go on with the sentence in which it is put
 */
export function putText(tr: Transform, range: Range, markdown: string, isOwn = false): Range {
  const before = tr.steps.length
  const found = placesIn(tr.doc, range)
  const places = found?.length ? found : [{ from: range.to, to: range.to, text: '', section: 0 }]
  const { from, to } = rangeOf(places)
  const $from = tr.doc.resolve(from)
  const { schema } = tr.doc.type
  /** Where the new text ends, if it wasn't put into code. */
  let end: number | undefined

  if ($from.parent.type.spec.code) {
    const code = (FENCED.exec(markdown.trim())?.[2] ?? markdown).trim()
    tr.replaceWith(from, to, code ? schema.text(code) : Fragment.empty)
  } else {
    const blocks = markdownBlocks(schema, markdown)
    const lines = $from.parent.isTextblock ? linesOf(blocks) : null
    // within one paragraph, the answer's own breaks and paragraphs hold
    const isInParagraph = $from.sameParent(tr.doc.resolve(to)) && !isInHeading(tr.doc, from)
    if (lines && (lines.length === 1 || !isInParagraph)) end = putLines(tr, places, lines)
    else if (standsApart(tr.doc, { from, to }, blocks, isOwn || !lines))
      return putOwn(tr.delete(from, to), from, blocks)
    else end = putBlocks(tr, places, blocks)
  }
  const mapping = tr.mapping.slice(before)
  return { from: mapping.map(from, -1), to: end === undefined ? mapping.map(to, 1) : endOfText(tr.doc, end) }
}

/** Whoever writes on does so in the last line of a text, not in the one that follows, and behind code. */
function endOfText(doc: Node, at: number): number {
  const $at = doc.resolve(at)
  const { parent, parentOffset } = $at
  if (parent.type.spec.code) return $at.after()
  if (parent.isTextblock && parentOffset > 0) return at
  let end = parent.isTextblock ? $at.before() : at
  let last = doc.resolve(end).nodeBefore
  for (; last && !last.isTextblock && !last.isAtom && !last.type.spec.isolating; last = last.lastChild) end--
  return last?.isTextblock && !last.type.spec.code ? end - 1 : at
}

/** Between the halves of a sentence, or on an empty line that is needed behind a list or a picture. */
function standsApart(doc: Node, { from, to }: Range, blocks: readonly Node[], isOwn: boolean): boolean {
  const $from = doc.resolve(from)
  const { parent } = $from
  if (!$from.sameParent(doc.resolve(to)) || !parent.isTextblock) return false
  if (parent.content.size === 0) return !blocks.at(-1)?.isTextblock && $from.node(-1).type.name !== 'listItem'
  return isOwn && parent.content.size > to - from
}

/** Whoever writes on does so at the end of its last paragraph, else in the line behind it. */
function putOwn(tr: Transform, at: number, blocks: readonly Node[]): Range {
  const { from, to } = putApart(tr, at, blocks, true)
  const last = blocks.at(-1)!
  if (!last.isTextblock || last.type.spec.code) return { from, to }
  if (tr.doc.nodeAt(to)?.content.size === 0) tr.delete(to, to + 2)
  return { from, to: to - 1 }
}

const isInHeading = (doc: Node, at: number): boolean => doc.resolve(at).parent.type.name === 'heading'

/** A text without lists, headings and the like, line by line. */
function linesOf(blocks: readonly Node[]): Fragment[] | null {
  if (!blocks.every(({ type }) => type.name === 'paragraph')) return null
  return blocks.flatMap(({ children }) => {
    const lines: Node[][] = [[]]
    for (const child of children)
      if (child.type.name === 'hardBreak') lines.push([])
      else lines.at(-1)!.push(child)
    return lines.map((line) => Fragment.from(line))
  })
}

/** A heading takes only what reads like one: about as short as it was, and no sentence. */
function fits(doc: Node, place: Place, line?: Fragment): line is Fragment {
  if (!line) return false
  if (!isInHeading(doc, place.from)) return true
  const text = line.textBetween(0, line.size)
  const isShort = text.length <= Math.max(LONGEST_TITLE, 2 * place.text.length)
  return isShort && (!SENTENCE_END.test(text) || SENTENCE_END.test(place.text))
}

/**
 * Each line into a place of its own, so that paragraphs, headings and items stay what they are. Answers where the last
 * one ends.
 */
function putLines(tr: Transform, places: readonly Place[], lines: readonly Fragment[]): number | undefined {
  const before = tr.steps.length
  const rest = [...lines]
  const shares = places.map((place, index) => {
    const next = places[index + 1]
    const own = fits(tr.doc, place, rest[0]) ? rest.shift() : undefined
    // lines that are too many go before the next heading, or to the end
    const added: Fragment[] = []
    while (rest.length >= places.length - index && !(next && fits(tr.doc, next, rest[0]))) added.push(rest.shift()!)
    return { place, own, added, previous: places[index - 1] }
  })
  // from the end, so that the earlier positions hold
  for (const { place, own, added, previous } of shares.toReversed()) {
    if (added.length > 0) addLines(tr, place.to, added)
    if (own) tr.replaceWith(place.from, place.to, own)
    else remove(tr, place, previous)
  }
  const last = shares.findLast(({ own, added }) => own || added.length > 0)
  return last && tr.mapping.slice(before).map(last.place.to)
}

/** New items behind an item, paragraphs behind anything else. */
function addLines(tr: Transform, at: number, lines: readonly Fragment[]): void {
  if (isInHeading(tr.doc, at)) {
    const paragraph = tr.doc.type.schema.nodes.paragraph!
    return insertBlocks(
      tr,
      at,
      lines.map((line) => paragraph.create(null, line)),
    )
  }
  const isItem = tr.doc.resolve(at).node(-1).type.name === 'listItem'
  const depth = isItem && canSplit(tr.doc, at, 2) ? 2 : 1
  for (const line of lines.toReversed()) tr.split(at, depth).insert(at + 2 * depth, line)
}

/** Parts a block for others, which don't become one with its halves. */
function insertBlocks(tr: Transform, at: number, blocks: readonly Node[]): void {
  tr.split(at)
  if (tr.doc.nodeAt(at + 1)?.content.size === 0) tr.delete(at + 1, at + 3)
  tr.insert(at + 1, blocks)
}

/** What stands behind the place follows the one before, if both are of one kind. A block that is left empty goes. */
function remove(tr: Transform, place: Place, previous?: Place): void {
  const $from = tr.doc.resolve(place.from)
  const { parent, depth } = $from
  const $previous = previous?.section === place.section ? tr.doc.resolve(previous.to) : null
  if ($previous?.depth === depth && $previous.parent.type === parent.type) tr.delete($previous.pos, place.to)
  else if (parent.isTextblock && parent.textContent.trim() === place.text) tr.deleteRange($from.before(), $from.after())
  else tr.delete(place.from, place.to)
}

/**
 * An answer with a structure of its own. Each section gets about as many lines as it had, the last one the rest. Answers
 * where the last block ends.
 */
function putBlocks(tr: Transform, places: readonly Place[], blocks: readonly Node[]): number | undefined {
  const rest = [...blocks]
  const sections = Object.values(groupBy(places, ({ section }) => section))
  const shares = sections.map((section) => {
    const own: Node[] = []
    let lines = section === sections.at(-1) ? Infinity : section.length
    while (rest[0] && lines > 0) {
      lines -= rest[0].textBetween(0, rest[0].content.size, '\n', '\n').split('\n').length
      own.push(rest.shift()!)
    }
    return { section, own }
  })
  /** Of the step that has written the last block. */
  let count = 0
  for (const { section, own } of shares.toReversed()) {
    const { from, to } = rangeOf(section)
    const touchesHeading = isInHeading(tr.doc, from) || isInHeading(tr.doc, to)
    if (own.length > 0 && !touchesHeading) tr.replaceRange(from, to, Slice.maxOpen(Fragment.from(own), false))
    else if (own.length > 0) insertBlocks(tr, to, own)
    if (own.length > 0) count ||= tr.steps.length
    if (own.length === 0 || touchesHeading) putLines(tr, section, [])
  }
  let end: number | undefined
  tr.mapping.maps[count - 1]?.forEach((_from, _to, _start, at) => (end = at))
  return end && tr.mapping.slice(count).map(end)
}
