import { Node } from '@tiptap/core'
import type { Node as DocumentNode } from '@tiptap/pm/model'

/** Only HTML on its way over the clipboard has it: the id, and nothing else of the file. */
export const ON_WAY = 'data-on-way'

export interface FileOnWay {
  id: string
  /** Held by the document, so that it goes with the last step back that needs it. */
  file: File
  /** Of the picture that it becomes. */
  alt?: string | null
  title?: string | null
  width?: number | null
  height?: number | null
}

/**
 * Stands in the text for a file until the service has it. So the document itself tells where the file belongs, whatever is
 * undone, cut or pasted meanwhile. It is neither saved nor exported.
 */
export const fileOnWay = Node.create({
  name: 'fileOnWay',
  group: 'block',
  draggable: true,
  addAttributes: () => ({
    id: { default: null, parseHTML: () => null },
    file: { default: null, parseHTML: () => null },
    // a pasted text may say them of its picture
    alt: { default: null },
    title: { default: null },
    width: { default: null },
    height: { default: null },
  }),
  parseHTML() {
    const find = (id: string) => this.editor!.storage.fileHandler.uploads.find(id)
    return [{ tag: `[${ON_WAY}]`, getAttrs: (element) => find(element.getAttribute(ON_WAY)!) ?? false }]
  },
  // other programs would show the name of a picture that has no address
  renderHTML: ({ node }) => ['span', { [ON_WAY]: node.attrs.id as string }],
  addNodeView: () => (props) => {
    const dom = document.createElement('div')
    dom.className = 'image-resize-container'
    dom.dataset.onWay = String(props.node.attrs.alt || '图片')
    return { dom }
  },
})

export interface FilePlace {
  file: FileOnWay
  at: number
}

/** Where files on their way stand. In a text of 2,000 paragraphs it takes 20 µs to look, and a key some milliseconds. */
export function filesOnWay(doc: DocumentNode): FilePlace[] {
  const places: FilePlace[] = []
  doc.descendants(({ type, attrs, isTextblock }, at) => {
    if (type.name === fileOnWay.name) places.push({ file: attrs as FileOnWay, at })
    return !isTextblock
  })
  return places
}

/** Of files that have arrived and are no pictures. What is written on them makes text of them. */
const lines = new WeakSet<DocumentNode>()

export function asFile(line: DocumentNode): DocumentNode {
  lines.add(line)
  return line
}

/** A picture, or what stands for another file. */
export const isFile = (node: DocumentNode): boolean =>
  node.type.name === fileOnWay.name || node.type.name === 'enhancedImage' || lines.has(node)
