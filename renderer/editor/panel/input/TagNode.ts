import { Node } from '@tiptap/core'

/** A chip in the question. Its words are part of the text, but for the one that begins a picture. */
export interface TagData {
  type: 'image-generation' | 'style' | 'aspect-ratio'
  /** "image-gen", the key of a style, or a ratio such as "16:9". */
  value: string
  label: string
  /** Stands before the chip as ordinary text. */
  prefix?: string
}

export const TagNode = Node.create({
  name: 'tag',
  group: 'inline',
  inline: true,
  atom: true,
  selectable: true,
  addAttributes: () => ({ type: { default: '' }, value: { default: '' }, label: { default: '' }, prefix: {} }),
  renderHTML: ({ node: { attrs } }) => ['span', { class: 'tag-node-wrapper', 'data-tag': attrs.type }, attrs.label],
  renderText: ({ node: { attrs } }) => (attrs.type === 'image-generation' ? '' : String(attrs.label)),
})
