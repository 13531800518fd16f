import type { Editor, EditorEvents } from '@tiptap/core'
import { closeHistory } from '@tiptap/pm/history'
import type { Node, ResolvedPos } from '@tiptap/pm/model'
import type { Transaction } from '@tiptap/pm/state'
import { Mapping, ReplaceStep, type StepMap, Transform } from '@tiptap/pm/transform'
import { changeQuietly } from '../cursor'
import { ARRIVAL } from '../files/DocumentUploads'
import { uploadsOf } from '../files/fileHandler'
import { isFile } from '../files/fileOnWay'
import { placesIn, type Range, textOf } from './places'
import { putApart } from './putApart'
import { putText } from './putText'

/** Where the passage stands in one state of the document. */
interface Whereabouts {
  doc: Node
  range: Range
  /** What stands there: the passage itself, or the text that has replaced it. */
  text: string
  replaced?: Replaced
}

/** What it takes to bring the passage back after it was replaced. */
interface Replaced {
  /** All that was changed, with the ends of blocks. */
  range: Range
  written: Content
  /** The document before, and where that range and the passage stood in it. */
  original: Node
  originalRange: Range
  passage: Range
  /** Of all changes since then. */
  maps: readonly StepMap[]
}

/**
 * A passage of the document, to be replaced later. It moves along with all edits around it, wherever the cursor is. An
 * edit of its own text loses it, until that edit is undone.
 */
export class Passage {
  /** As it was selected, a line for each paragraph. */
  readonly text: string
  private now: Whereabouts | null
  /** Undo and redo lead back to these. Moving positions along can't tell that, since it forgets what was deleted. */
  private earlier: Whereabouts[] = []
  private own?: Transaction
  /** While a text grows: when its first piece was written. */
  private growingSince?: number

  constructor(
    private readonly editor: Editor,
    range: Range,
  ) {
    const { doc } = editor.state
    this.text = textIn(doc, range)
    this.now = { doc, range, text: this.text }
    editor.on('transaction', this.follow)
  }

  /** It was deleted or changed, or another text took the place of the whole document. */
  get isGone(): boolean {
    return this.now === null
  }

  /** A second text takes the place of the first one. False: the passage is gone, or the document can't be edited. */
  replace(markdown: string): boolean {
    this.growingSince = undefined
    return this.grow(markdown)
  }

  /** Replaces it with all of a text that has come so far. One step back takes all its pieces away. */
  grow(markdown: string): boolean {
    const { now, editor } = this
    if (!now || !editor.isEditable) return false
    const { tr } = editor.state
    if (this.growingSince === undefined) {
      this.earlier.push(now)
      closeHistory(tr)
    }
    // the history keeps changes of the same time together
    tr.setTime((this.growingSince ??= tr.time))
    // each text is fitted into the passage's own paragraphs and headings, not into those of the text before
    const passage = bringBack(tr, now.replaced) ?? now.range
    const [original, firstStep] = [tr.doc, tr.steps.length]
    const range = putText(tr, passage, markdown)
    const replaced = describeChange(original, tr, firstStep, passage)
    this.write(tr, { doc: tr.doc, range, text: textIn(tr.doc, range), replaced })
    return true
  }

  /** Takes back the text that has replaced it, unless the user has changed that since. */
  restore(): void {
    const { now, editor } = this
    const { tr } = editor.state
    const range = editor.isEditable ? bringBack(tr, now?.replaced) : null
    if (range) this.write(tr.setTime(this.growingSince ?? tr.time), { doc: tr.doc, range, text: textIn(tr.doc, range) })
  }

  /** It needn't be followed any longer. */
  forget(): void {
    this.editor.off('transaction', this.follow)
  }

  private write(tr: Transaction, whereabouts: Whereabouts): void {
    this.now = whereabouts
    this.own = tr
    changeQuietly(this.editor, tr)
  }

  private readonly follow = ({ transaction, appendedTransactions }: EditorEvents['transaction']): void => {
    for (const one of [transaction, ...appendedTransactions]) {
      if (!one.docChanged || one === this.own) continue
      if (one.getMeta(ARRIVAL)) this.earlier = this.earlier.map((past) => this.withArrived(past))
      const { now } = this
      const known = transaction === this.own ? undefined : this.earlier.findLast(({ doc }) => isSame(doc, one.doc))
      this.now = known ?? (now && moveAlong(now, one))
      if (now && (known || !this.now)) this.earlier.push(now)
    }
  }

  /** No step back takes an arrived file away again. */
  private withArrived(past: Whereabouts): Whereabouts {
    const change = uploadsOf(this.editor).place(new Transform(past.doc))
    return moveAlong(past, change) ?? past
  }
}

const textIn = (doc: Node, range: Range): string => textOf(placesIn(doc, range) ?? [])

export const isSame = (one: Node, other: Node): boolean => one.nodeSize === other.nodeSize && one.eq(other)

/** What is typed at its edges stays outside. */
function mapRange({ from, to }: Range, mapping: Mapping): Range {
  const start = mapping.map(from, 1)
  return { from: start, to: Math.max(start, mapping.map(to, -1)) }
}

/** Null: the change has reached into its text. */
function moveAlong({ range, text, replaced }: Whereabouts, { doc, mapping }: Transform): Whereabouts | null {
  const moved = mapRange(range, mapping)
  if (textIn(doc, moved) !== text) return null
  const followed = replaced && {
    ...replaced,
    range: mapRange(replaced.range, mapping),
    maps: replaced.maps.concat(mapping.maps),
  }
  return { doc, range: moved, text, replaced: followed }
}

/** Files come, arrive and go while a text stands there: it is still the same. */
interface Content {
  /** With their formatting, and without empty ones. */
  lines: readonly Node[]
  files: readonly { node: Node; at: number }[]
}

function read(doc: Node, { from, to }: Range): Content {
  const lines: Node[] = []
  const files: { node: Node; at: number }[] = []
  doc.nodesBetween(from, to, (node, at) => {
    if (isFile(node)) files.push({ node, at })
    else if (node.isTextblock) {
      const line = node.cut(Math.max(0, from - at - 1), Math.min(to - at - 1, node.content.size))
      if (line.content.size > 0) lines.push(line)
    } else return true
    return false
  })
  return { lines, files }
}

/** The steps from `firstStep` on, which have replaced the passage in `original`, as one change. */
function describeChange(original: Node, tr: Transform, firstStep: number, passage: Range): Replaced {
  const { doc, docs, mapping } = tr
  const maps = mapping.maps.slice(firstStep)
  // so much at the start and at the end of the document was left alone
  let head = passage.from
  let tail = original.content.size - passage.to
  for (const [index, map] of maps.entries())
    map.forEach((from, to) => {
      head = Math.min(head, from)
      tail = Math.min(tail, docs[firstStep + index]!.content.size - to)
    })
  const range = { from: head, to: doc.content.size - tail }
  const originalRange = { from: head, to: original.content.size - tail }
  return { range, written: read(doc, range), original, originalRange, passage, maps }
}

const behindLine = ($place: ResolvedPos): number => ($place.parent.isTextblock ? $place.after() : $place.pos)

/** Answers where the passage stands again. Null: nothing has replaced it, or that has been edited since. */
function bringBack(tr: Transform, replaced?: Replaced): Range | null {
  if (!replaced) return null
  const { range, written, original, originalRange, passage, maps } = replaced
  const now = read(tr.doc, range)
  const isSameLine = (line: Node, index: number): boolean => line.eq(written.lines[index]!)
  if (now.lines.length !== written.lines.length || !now.lines.every(isSameLine)) return null
  // the old text gets the files that are there by now
  const old = new Transform(original)
  const back = new Mapping([...maps]).invert()
  const before = read(original, originalRange)
  const isIn = ({ files }: Content, file: Node): boolean => files.some(({ node }) => node === file)
  const behind: Node[] = []
  for (const { node, at } of now.files.toReversed()) {
    if (isIn(before, node) || isIn(written, node)) continue
    const place = behindLine(original.resolve(back.map(at)))
    if (place > originalRange.to) behind.unshift(node)
    else putApart(old, place, [node], false)
  }
  for (const { node, at } of before.files.toReversed()) {
    const place = old.mapping.map(at)
    if (!isIn(now, node)) old.delete(place, place + node.nodeSize)
  }
  const { mapping } = old
  const start = mapping.map(originalRange.from, -1)
  const text = old.doc.slice(start, mapping.map(originalRange.to, 1))
  if (tr.maybeStep(new ReplaceStep(range.from, range.to, text)).failed) return null
  // its last line may go on behind the range
  if (behind.length > 0) putApart(tr, behindLine(tr.doc.resolve(range.from + text.size)), behind, false)
  const place = (at: number, side: number): number => range.from + mapping.map(at, side) - start
  return { from: place(passage.from, 1), to: place(passage.to, -1) }
}
