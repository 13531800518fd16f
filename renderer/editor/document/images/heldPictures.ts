/** Which pictures of a document wait for a press, and how they stay so on their way over the clipboard. */
import { DOMSerializer, type Schema } from '@tiptap/pm/model'
import { Plugin } from '@tiptap/pm/state'
import { admitPictures, isHeldBack } from '../../../markdown'
import { withLines } from '../../../shell/copies'

interface PictureAddresses {
  src?: string | null
  /** The viewer and the export load this one. */
  originalSrc?: string | null
}

/** The addresses of a picture that may not be loaded yet. None: it is shown. */
export const heldAddresses = ({ src, originalSrc }: PictureAddresses = {}): string[] =>
  [src, originalSrc].filter(isHeldBack)

export const isHeld = (picture?: PictureAddresses): boolean => heldAddresses(picture).length > 0

/** Copied, a held picture has its address here instead of in `src`: no program loads it, and pasting doesn't admit it. */
export const HELD_SRC = 'data-held-src'

/** Admits the pictures in HTML that the user pastes or drops, and gives other programs tables that look like some. */
export function picturesOnClipboard(schema: Schema): Plugin {
  const { nodes, marks } = DOMSerializer.fromSchema(schema)
  const clipboardSerializer = new DOMSerializer(
    {
      ...nodes,
      // its own columns are 25 pixels wide in office programs, unless somebody has drawn them
      table(node) {
        const isDrawn = node.firstChild?.children.some(({ attrs }) => attrs.colwidth)
        const [name, , columns, rows] = nodes.table!(node) as [string, ...unknown[]]
        return isDrawn ? [name, columns, rows] : [name, { width: '100%' }, rows]
      },
      enhancedImage: (node) => {
        const { src, alt, title, width, height } = node.attrs
        return isHeld(node.attrs) ? ['img', { [HELD_SRC]: src, alt, title, width, height }] : nodes.enhancedImage!(node)
      },
    },
    marks,
  )
  return new Plugin({
    // the library puts some tables together after that
    view({ dom }) {
      for (const type of ['copy', 'cut'] as const) dom.addEventListener(type, addLines)
      return {}
    },
    props: {
      clipboardSerializer,
      transformPastedHTML(html) {
        const template = document.createElement('template')
        template.innerHTML = html
        const pictures = [...template.content.querySelectorAll('img[src]')]
        admitPictures(pictures.flatMap((one) => [one.getAttribute('src'), one.getAttribute('data-original-src')]))
        return html
      },
    },
  })
}

/** The clipboard is filled by then. */
function addLines({ clipboardData }: ClipboardEvent): void {
  const html = clipboardData?.getData('text/html')
  if (html) clipboardData?.setData('text/html', withLines(html))
}
