import type { Editor } from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'
import type { EditorState, Transaction } from '@tiptap/pm/state'
import { editorMessage } from '../../service/editorMessage'
import { isPictureAddress } from '../formats/addresses'
import { contextOf } from '../instanceContext'
import { type Range, rangeOf } from '../passage/places'
import { movePhoto, type PastedPicture } from './pastedPhotos'

const KEY = 'pastedPictures'

export const pastedPicturesOf = (transaction: Transaction): PastedPicture[] =>
  (transaction.getMeta(KEY) as PastedPicture[] | undefined) ?? []

const WRITTEN = /data:image\/(png|jpe?g|gif|webp);base64,([a-z\d+/=]+)/gi
/** Characters. Shorter addresses are icons, or stand for pictures that load later: they stay in the text. */
const SHORT = 4000
/** Stands for such an address, which may have megabytes, until the text is in the document. */
const MARK = /data:image\/,[\da-f-]{36}/g

/** For whoever only wants to know which pictures there are. */
export const withoutBytes = (html: string): string => html.replace(WRITTEN, 'data:image/,')

/** The pictures in the HTML that is being pasted or dropped. */
export class PastedPictures {
  private readonly files = new Map<string, File>()
  private missing = 0

  constructor(private readonly editor: Editor) {}

  /** Left in the text, their bytes would go along with each save and with each text that is kept. */
  take(html: string): string {
    this.files.clear()
    this.missing = 0
    if (!/<img\s/i.test(html)) return html
    const written = new Map<string, { address: string; type: string; bytes: string }>()
    // before it is read: for some megabytes the browser takes half a second
    const short = html.replace(WRITTEN, (address, type: string, bytes: string) => {
      if (bytes.length < SHORT) return address
      const mark = `data:image/,${crypto.randomUUID()}`
      written.set(mark, { address, type, bytes })
      return mark
    })
    const { services, chatId } = contextOf(this.editor).get()
    const template = document.createElement('template')
    template.innerHTML = short
    for (const picture of template.content.querySelectorAll('img[src]')) {
      const address = picture.getAttribute('src')!
      if (!isPictureAddress(address)) this.missing++
      const { type, bytes = '' } = written.get(address) ?? {}
      const file = services && chatId && type && fileOf(type.toLowerCase().replace('jpg', 'jpeg'), bytes)
      if (file) this.files.set(address, file)
    }
    // elsewhere, and where nothing can be stored, they stay what they are
    return short.replace(MARK, (mark) => (this.files.has(mark) ? mark : (written.get(mark)?.address ?? mark)))
  }

  /** Belongs to the step that has brought them into the document. */
  release(transactions: readonly Transaction[], { doc, tr }: EditorState): Transaction | null {
    if (this.files.size === 0 || !transactions.some(({ docChanged }) => docChanged)) return null
    const text = pastedText(transactions, doc)
    const pictures: PastedPicture[] = []
    doc.descendants((node, at) => {
      const file = this.files.get(String(node.attrs.src))
      if (file) pictures.push({ file, node, at, text })
    })
    this.files.clear()
    for (const { node, at } of pictures.toReversed()) tr.delete(at, at + node.nodeSize)
    const places = pictures.map((picture) => movePhoto(picture, tr.mapping))
    return tr.setMeta(KEY, places)
  }

  /** @param others how many came as files */
  tellMissing(others = 0): void {
    const count = this.missing - others
    this.missing = 0
    if (count > 0)
      editorMessage.warning({ content: `${count} 张图片没能一起粘贴过来，可以逐张复制`, key: KEY, duration: 8 })
  }
}

/** From its first to its last letter: what is written on the lines beside it isn't part of it. */
function pastedText(transactions: readonly Transaction[], doc: Node): Range {
  let [from, tail] = [doc.content.size, doc.content.size]
  for (const { docs, doc: last, mapping } of transactions)
    mapping.maps.forEach((map, index) =>
      map.forEach((_from, _to, start, end) => {
        from = Math.min(from, start)
        tail = Math.min(tail, (docs[index + 1] ?? last).content.size - end)
      }),
    )
  const places: Range[] = []
  const to = doc.content.size - tail
  doc.nodesBetween(from, to, ({ isText, nodeSize }, at) => {
    if (isText) places.push({ from: Math.max(from, at), to: Math.min(to, at + nodeSize) })
  })
  return places.length > 0 ? rangeOf(places) : { from, to: from }
}

function fileOf(type: string, bytes: string): File | undefined {
  try {
    return new File([Uint8Array.fromBase64(bytes)], `图片.${type}`, { type: `image/${type}` })
  } catch {
    return undefined // it only looked like one, and stays in the text
  }
}
