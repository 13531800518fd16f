/*
 * Gives the editor's storage a function that finds one picture and the text on both sides of it. A
 * call goes first to `findImage`, for the node and its position, then to `textsAround`, which
 * climbs from there through the enclosing nodes and turns the nearest blocks into Markdown. It
 * reads the document as it is at the time of the call and changes nothing; without a picture the
 * answer is null.
 */
import { type Editor, Extension } from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'
import { editorJsonToMarkdown } from '../formats'

export interface ImageContext {
  imageNode: Node
  imagePos: number
  /** The nearest blocks with text, as Markdown, in the order of the document. */
  contextBefore: string[]
  contextAfter: string[]
  imageSrc: string
  imageAlt: string
}

interface Wanted {
  imageSrc?: string
  contextNodeCount?: number
}

declare module '@tiptap/core' {
  interface Storage {
    imageContext: { getImageContext: (wanted?: Wanted) => ImageContext | null }
  }
}

export const isImage = (node?: Node | null): node is Node =>
  node?.type.name === 'enhancedImage' || node?.type.name === 'image'

/** Finds the picture at the selection, with the text around it. */
export const imageContext = Extension.create<{ contextNodeCount: number }>({
  name: 'imageContext',
  addOptions: () => ({ contextNodeCount: 2 }),
  onBeforeCreate() {
    const { editor, options } = this
    editor.storage.imageContext.getImageContext = ({ imageSrc, contextNodeCount = options.contextNodeCount } = {}) => {
      const found = findImage(editor, imageSrc)
      if (!found) return null
      const { node, at } = found
      const [contextBefore, contextAfter] = textsAround(editor.state.doc, at, node.nodeSize, contextNodeCount)
      const { src, alt } = node.attrs as { src?: string; alt?: string }
      return { imageNode: node, imagePos: at, contextBefore, contextAfter, imageSrc: src ?? '', imageAlt: alt ?? '' }
    }
  },
})

function findImage({ state: { doc, selection } }: Editor, src?: string): { node: Node; at: number } | undefined {
  const selected = doc.nodeAt(selection.from)
  // A given address goes before the selection: even a selected picture is then passed over for the
  // first one in the document with that address.
  if (!src && isImage(selected)) return { node: selected, at: selection.from }
  let found: { node: Node; at: number } | undefined
  // Without an address, a picture within ten positions of the selection will do. From a cursor at
  // 4 that begins at -6, which the next line raises to 0.
  const [from, to] = src ? [0, doc.content.size] : [selection.from - 10, selection.to + 10]
  doc.nodesBetween(Math.max(0, from), Math.min(doc.content.size, to), (node, at) => {
    if (!found && isImage(node) && (!src || node.attrs.src === src)) found = { node, at }
    // False only keeps the walk out of a node's children. Its siblings are still visited, so the
    // check for `!found` above is what keeps the first match.
    return !found
  })
  return found
}

/** From the nearest blocks outwards, in the innermost node that has any. */
function textsAround(doc: Node, at: number, size: number, count: number): [before: string[], after: string[]] {
  const place = doc.resolve(at)
  const near = (isWanted: (from: number, to: number) => boolean): Node[] => {
    // Each side climbs on its own. Blocks without text end the climb, too, and then leave that
    // side empty.
    for (let { depth } = place; depth >= 0; depth--) {
      const nodes: Node[] = []
      place.node(depth).forEach((node, offset) => {
        const from = place.start(depth) + offset
        if (isWanted(from, from + node.nodeSize)) nodes.push(node)
      })
      if (nodes.length > 0) return nodes
    }
    return []
  }
  const texts = (nodes: readonly Node[]): string[] =>
    nodes
      .filter((node) => node.textContent.trim())
      .slice(0, count)
      .map((node) => editorJsonToMarkdown([node.toJSON() as object]).trim())
      .filter(Boolean)
  // Turned round, so that the cut keeps the nearest: of A, B, C and a count of 2, C and B stay,
  // and come out as B, C.
  const before = near((_from, to) => to <= at)
  return [texts(before.toReversed()).toReversed(), texts(near((from) => from >= at + size))]
}
