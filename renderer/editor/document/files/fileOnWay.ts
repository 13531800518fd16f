import { Node } from '@tiptap/core'

/** Only HTML on its way over the clipboard has it. */
export const ON_WAY = 'data-on-way'

/**
 * Stands in the text for a file until the service has it. So the document itself tells where the file belongs, whatever is
 * undone, cut or pasted meanwhile. It is neither saved nor exported.
 */
export const fileOnWay = Node.create({
  name: 'fileOnWay',
  group: 'block',
  atom: true,
  addAttributes: () => ({
    id: {
      default: null,
      parseHTML: (element) => element.getAttribute(ON_WAY),
      renderHTML: ({ id }) => ({ [ON_WAY]: id as string }),
    },
    // of the picture that it becomes
    alt: { default: null },
    title: { default: null },
    width: { default: null },
    height: { default: null },
  }),
  parseHTML() {
    const isKnown = (id: string): boolean => this.editor!.storage.fileHandler.uploads.has(id)
    return [{ tag: `[${ON_WAY}]`, getAttrs: (element) => isKnown(element.getAttribute(ON_WAY)!) && null }]
  },
  // other programs would show the name of a picture that has no address
  renderHTML: ({ HTMLAttributes }) => ['span', HTMLAttributes],
  addNodeView: () => (props) => {
    const dom = document.createElement('div')
    dom.className = 'image-resize-container'
    dom.dataset.onWay = String(props.node.attrs.alt || '图片')
    return { dom }
  },
})
