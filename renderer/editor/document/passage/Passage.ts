import type { Editor, EditorEvents } from '@tiptap/core'
import { closeHistory } from '@tiptap/pm/history'
import type { Node, Slice } from '@tiptap/pm/model'
import type { Transaction } from '@tiptap/pm/state'
import { type Mapping, ReplaceStep, type Transform } from '@tiptap/pm/transform'
import { changeQuietly } from '../cursor'
import { placesIn, type Range, textOf } from './places'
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
  written: Slice
  original: Slice
  /** Of the passage in the original, counted from the start of `range`. */
  offsets: Range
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
  private readonly earlier: Whereabouts[] = []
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
      const { now } = this
      const known = transaction === this.own ? undefined : this.earlier.findLast(({ doc }) => isSame(doc, one.doc))
      this.now = known ?? (now && moveAlong(now, one))
      if (now && (known || !this.now)) this.earlier.push(now)
    }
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
  return { doc, range: moved, text, replaced: replaced && { ...replaced, range: mapRange(replaced.range, mapping) } }
}

/** The steps from `firstStep` on, which have replaced the passage in `original`, as one change. */
function describeChange(original: Node, { doc, docs, steps }: Transform, firstStep: number, passage: Range): Replaced {
  // so much at the start and at the end of the document was left alone
  let head = passage.from
  let tail = original.content.size - passage.to
  for (let index = firstStep; index < steps.length; index++)
    steps[index]!.getMap().forEach((from, to) => {
      head = Math.min(head, from)
      tail = Math.min(tail, docs[index]!.content.size - to)
    })
  const range = { from: head, to: doc.content.size - tail }
  return {
    range,
    written: doc.slice(range.from, range.to),
    original: original.slice(head, original.content.size - tail),
    offsets: { from: passage.from - head, to: passage.to - head },
  }
}

/** Answers where the passage stands again. Null: nothing has replaced it, or that has been edited since. */
function bringBack(tr: Transform, replaced?: Replaced): Range | null {
  if (!replaced) return null
  const { range, written, original, offsets } = replaced
  if (!tr.doc.slice(range.from, range.to).eq(written)) return null
  if (tr.maybeStep(new ReplaceStep(range.from, range.to, original)).failed) return null
  return { from: range.from + offsets.from, to: range.from + offsets.to }
}
