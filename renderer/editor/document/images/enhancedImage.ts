import { Image } from '@tiptap/extension-image'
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

const readParams = (text: string | null): unknown => {
  try {
    return text && JSON.parse(text)
  } catch {
    return null
  }
}

/** Addresses of the web and pictures written into the text. Any other would read a file of this computer. */
const isPictureAddress = (address: string): boolean => /^(?:https?:|data:image\/|blob:)/i.test(address.trim())

/** A picture that knows under which address it was uploaded, and can be resized. */
export const enhancedImage = Image.extend({
  name: 'enhancedImage',
  addAttributes() {
    return {
      ...this.parent?.(),
      originalSrc: {
        default: null,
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
  parseHTML: () => [
    { tag: 'img[src]', getAttrs: (element) => isPictureAddress(element.getAttribute('src') ?? '') && null },
  ],
  addNodeView() {
    return ({ node, editor, getPos }) => new ImageView(node, editor, getPos)
  },
  addCommands() {
    return {
      ...this.parent?.(),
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
          tr.setMeta('addToHistory', false)
          return commands.updateAttributes(this.name, { resizeMode: 'resizing' })
        },
    }
  },
})
