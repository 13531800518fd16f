/*
 * Extends Tiptap's image node with the original address, the store's processing and the resize
 * mode, and draws it with `ImageView`. HTML that is parsed and Markdown that is typed become a
 * picture only if `isPictureAddress` accepts the address. The two commands merely set attributes:
 * the view reacts to the changed node, and the attributes written to HTML let a later parse
 * restore all but the mode.
 */
import { InputRule } from '@tiptap/core'
import { Image } from '@tiptap/extension-image'
import { isPictureAddress } from '../formats/addresses'
import { HELD_SRC, picturesOnClipboard } from './heldPictures'
import { ImageView } from './ImageView'
import { buildUrl, type ImageProcessing, withoutQuery } from './OssImageUrlHelper'

declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    enhancedImage: {
      /** Lets the object store scale the selected picture. */
      updateImageOSSParams: (params: ImageProcessing) => ReturnType
      enterImageResizeMode: () => ReturnType
    }
  }
}

interface ImageAttributes {
  src: string
  originalSrc?: string | null
}

/**
 * Broken JSON counts as no parameters, so one bad attribute doesn't stop a document from being
 * parsed.
 */
const readParams = (text: string | null): unknown => {
  try {
    return text && JSON.parse(text)
  } catch {
    return null
  }
}

/**
 * A held picture that was copied has no `src`, and its address is found in the other attribute.
 */
const sourceOf = (picture: HTMLElement): string => picture.getAttribute('src') ?? picture.getAttribute(HELD_SRC) ?? ''

/** A picture that knows under which address it was uploaded, and can be resized. */
export const enhancedImage = Image.extend({
  name: 'enhancedImage',
  addAttributes() {
    return {
      ...this.parent?.(),
      src: { default: null, parseHTML: sourceOf },
      originalSrc: {
        default: null,
        // Checked separately from `src`, as this address is loaded too. One that fails is dropped,
        // and the picture stays.
        parseHTML: ({ dataset: { originalSrc } }) =>
          originalSrc && isPictureAddress(originalSrc) ? originalSrc : null,
        renderHTML: ({ originalSrc }) => (originalSrc ? { 'data-original-src': originalSrc as string } : {}),
      },
      ossParams: {
        default: null,
        parseHTML: (element) => readParams(element.getAttribute('data-oss-params')),
        renderHTML: ({ ossParams }) => (ossParams ? { 'data-oss-params': JSON.stringify(ossParams) } : {}),
      },
      resizeMode: {
        default: 'normal',
        // nobody is resizing when a document opens
        parseHTML: () => 'normal',
        renderHTML: ({ resizeMode }) => ({ 'data-resize-mode': resizeMode as string }),
      },
    }
  },
  // For ProseMirror, false means that the rule doesn't match, and null that it matches without
  // attributes of its own.
  parseHTML: () => [{ tag: 'img', getAttrs: (element) => isPictureAddress(sourceOf(element)) && null }],
  addProseMirrorPlugins() {
    return [picturesOnClipboard(this.editor.schema)]
  },
  // Wraps the inherited rules, in whose match the third group is the address.
  addInputRules() {
    // typed with an address that it can't have, "![…](…)" stays text
    return (this.parent?.() ?? []).map(
      ({ find, handler }) =>
        new InputRule({ find, handler: (found) => (isPictureAddress(found.match[3] ?? '') ? handler(found) : null) }),
    )
  },
  addNodeView() {
    return ({ node, editor, getPos }) => new ImageView(node, editor, getPos)
  },
  addCommands() {
    return {
      ...this.parent?.(),
      // Returns false unless a picture starts the selection. It builds from the original address,
      // so new parameters replace the earlier ones. Width and height change only when `resize`
      // names them.
      updateImageOSSParams:
        (params) =>
        ({ state, commands }) => {
          const node = state.doc.nodeAt(state.selection.from)
          if (node?.type.name !== this.name) return false
          const { src, originalSrc } = node.attrs as ImageAttributes
          const { width, height } = params.resize ?? {}
          return commands.updateAttributes(this.name, {
            src: buildUrl(originalSrc || src, params),
            ossParams: params,
            originalSrc: originalSrc || withoutQuery(src),
            ...(width && { width }),
            ...(height && { height }),
          })
        },
      enterImageResizeMode:
        () =>
        ({ tr, commands }) => {
          // The metadata belongs to the whole transaction: other commands chained with this one
          // stay out of the undo history as well.
          tr.setMeta('addToHistory', false)
          return commands.updateAttributes(this.name, { resizeMode: 'resizing' })
        },
    }
  },
})
