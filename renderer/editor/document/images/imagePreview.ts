/*
 * Opens the viewer with the document's pictures when one of them is double-clicked. The click
 * handler only works out the address and passes it to the command `openImagePreview`, which
 * collects the list and finds the place to start. Both leave out held pictures and prefer
 * `originalSrc`, and they have to agree on that for the address to be found.
 */
import { Extension } from '@tiptap/core'
import { Plugin, PluginKey } from '@tiptap/pm/state'
import { showPictures } from '../../../preview'
import { isImage } from '../extensions/imageContext'
import { isHeld } from './heldPictures'

declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    imagePreview: {
      /** Shows the document's pictures over the page, this one first. */
      openImagePreview: (address: string) => ReturnType
    }
  }
}

/** Opens pictures on a double click. */
export const imagePreview = Extension.create({
  name: 'imagePreview',
  addCommands: () => ({
    openImagePreview:
      (address) =>
      ({ state }) => {
        const pictures: { url: string; fileName: string }[] = []
        state.doc.descendants((node) => {
          const { src, originalSrc, alt } = node.attrs as Record<string, string | null>
          if (isImage(node) && src && !isHeld(node.attrs))
            pictures.push({ url: originalSrc || src, fileName: alt ?? '' })
        })
        // An unknown address gives -1 and starts at the first picture. If an address occurs twice,
        // its first place is taken.
        const index = pictures.findIndex(({ url }) => url === address)
        showPictures(pictures, Math.max(0, index))
        return true
      },
  }),
  addProseMirrorPlugins() {
    const { editor } = this
    return [
      new Plugin({
        key: new PluginKey('imagePreview'),
        props: {
          handleDoubleClickOn: (_view, _at, node) => {
            // False leaves the double click to other handlers.
            if (!isImage(node) || isHeld(node.attrs)) return false
            const { src, originalSrc } = node.attrs as Record<string, string | null>
            return editor.commands.openImagePreview(originalSrc || src || '')
          },
        },
      }),
    ]
  },
})
