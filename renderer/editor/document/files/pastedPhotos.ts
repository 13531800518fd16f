import type { Node } from '@tiptap/pm/model'
import type { Transaction } from '@tiptap/pm/state'
import type { Mappable } from '@tiptap/pm/transform'
import type { Range } from '../passage/places'

/** A picture that was written into pasted text, and taken out of it. It comes to its place once it is stored. */
export interface PastedPicture {
  file: File
  node: Node
  at: number
  /** The text that it came in, and what has taken its place. */
  text: Range
}

export const movePhoto = (photo: PastedPicture, mapping: Mappable): PastedPicture => ({
  ...photo,
  at: mapping.map(photo.at, -1),
  text: { from: mapping.map(photo.text.from, -1), to: mapping.map(photo.text.to, 1) },
})

const lengthIn = (doc: Node, from: number, to: number): number => (from < to ? doc.textBetween(from, to).length : 0)

/**
 * Whether a photo goes with what a change takes away: with the paste itself, with all of its text, or with the text on
 * both sides of it. Not where its text is rewritten, as by the assistant, nor where that is undone.
 */
export function isTakenAway(photo: PastedPicture, change: Transaction): boolean {
  const { docs, doc, mapping } = change
  const isPaste = change.getMeta('uiEvent') === 'paste'
  return mapping.maps.some((map, index) => {
    const { at, text, node } = movePhoto(photo, mapping.slice(0, index))
    const before = docs[index]!
    let isTaken = false
    map.forEach((from, to, start, end) => {
      before.nodesBetween(from, to, (one) => void (isTaken ||= one === node))
      // a single letter is typed over it
      if (!isPaste && lengthIn(docs[index + 1] ?? doc, start, end) > 1) return
      // not a last letter, which is typed anew, nor the empty line that cut text leaves
      const isAll = lengthIn(before, text.from, text.to) > 1 && from <= text.from && text.to <= to
      isTaken ||= isAll || (lengthIn(before, from, at) > 0 && lengthIn(before, at, to) > 0)
    })
    return isTaken
  })
}
