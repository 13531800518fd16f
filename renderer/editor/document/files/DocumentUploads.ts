import type { Editor } from '@tiptap/core'
import { closeHistory, isHistoryTransaction } from '@tiptap/pm/history'
import type { Node } from '@tiptap/pm/model'
import type { Transaction } from '@tiptap/pm/state'
import { admitPictures } from '../../../markdown'
import { ClientError } from '../../../shell/api'
import { type QueuedFile, UploadQueue } from '../../../uploads'
import type { AttachmentUploadResult, EditorApiResponse, UploadTarget } from '../../records'
import { changeQuietly } from '../cursor'
import { contextOf } from '../instanceContext'
import { isSame } from '../passage/Passage'
import { placeBefore, putApart } from '../passage/putApart'
import { buildAttachmentLink } from './buildAttachmentLink'
import { pastedPicturesOf } from './PastedPictures'
import { isTakenAway, movePhoto, type PastedPicture } from './pastedPhotos'

/** Types, and endings for files whose type the system doesn't know. */
const ACCEPTED =
  'image/png image/jpeg image/gif image/webp application/octet-stream png jpg jpeg gif webp pdf doc docx txt md'.split(
    ' ',
  )

/** Files on their way into the document. Each comes to stand where it was dropped, wherever that place has moved. */
export class DocumentUploads {
  readonly queue = new UploadQueue<string, Node>({
    // one after the other, so that they keep their order
    atOnce: 1,
    store: (item, { signal, onProgress }) =>
      this.store(item, { abortSignal: signal, onProgress: (percent) => onProgress(percent / 100) }),
  })
  /** In the order in which they were added. */
  private readonly places = new Map<string, { at: number } | PastedPicture>()
  /** Photos that went with their text, and the document that had it. */
  private taken: { id: string; photo: PastedPicture; doc: Node }[] = []

  constructor(private readonly editor: Editor) {
    editor.on('transaction', this.follow)
    editor.on('destroy', () => this.clear())
  }

  clear(): void {
    this.queue.clear()
    this.places.clear()
    this.taken = []
  }

  /** Answers whether any is taken. */
  add(files: readonly File[], at: number): boolean {
    const kinds = [{ accept: ACCEPTED }]
    const taken = files.flatMap((file) =>
      this.queue.add([file], { kinds, wrongKind: `不支持 "${file.name}" 类型上传` }),
    )
    const { doc, schema } = this.editor.state
    for (const { id } of taken) this.places.set(id, { at: placeBefore(doc, at, schema.nodes.enhancedImage!) })
    return taken.length > 0
  }

  private readonly follow = (event: { transaction: Transaction; appendedTransactions?: Transaction[] }): void => {
    const changes = [event.transaction, ...(event.appendedTransactions ?? [])]
    // pasted once more after undo, they are there already
    if (changes.some((one) => pastedPicturesOf(one).length > 0))
      this.taken = this.taken.filter(({ doc }) => !isSame(doc, changes.at(-1)!.doc))
    for (const one of changes) {
      if (!one.docChanged) continue
      for (const [id, place] of this.places) {
        // what is typed at such a place comes behind the file
        const at = one.mapping.map(place.at, -1)
        this.places.set(id, 'node' in place ? movePhoto(place, one.mapping) : { at })
        if ('node' in place && isTakenAway(place, one)) this.take(id, place, one)
      }
      for (const photo of pastedPicturesOf(one)) this.put(photo)
      if (isHistoryTransaction(event.transaction)) this.bringBack(one.doc)
    }
  }

  private put(photo: PastedPicture): void {
    const { file, node } = photo
    const [added] = this.queue.put([{ name: file.name, size: file.size, file, about: node }])
    this.places.set(added!.id, photo)
  }

  private has(id: string): boolean {
    return this.queue.files.getState().some((file) => file.id === id)
  }

  private take(id: string, photo: PastedPicture, change: Transaction): void {
    const { before, doc } = change
    if (this.has(id) && !isSame(before, doc)) this.taken.push({ id, photo, doc: before })
    // cut or dragged text comes to stand elsewhere, and there is no other copy of the photo
    if (['cut', 'drop'].includes(String(change.getMeta('uiEvent')))) return
    this.places.delete(id)
    this.queue.remove(id)
  }

  /** After undo the text may be there again. */
  private bringBack(doc: Node): void {
    const back = this.taken.filter((one) => isSame(one.doc, doc))
    this.taken = this.taken.filter((one) => !back.includes(one))
    for (const { id, photo } of back)
      if (this.has(id)) this.places.set(id, photo)
      else this.put(photo)
  }

  private async store({ id, file, about }: QueuedFile<string, Node>, news: Partial<UploadTarget>): Promise<string> {
    const { services, chatId, uid = 0 } = contextOf(this.editor).get()
    if (!services || !chatId) throw new ClientError(undefined, '这篇文档不属于任何对话，不能上传文件')
    const address = addressOf(await services.attachmentApiService.uploadAttachment(file!, { chatId, uid, ...news }))
    await wordEnd(this.editor)
    if (news.abortSignal?.aborted) return address
    if (file!.type.startsWith('image/')) admitPictures([address])
    this.insert(id, this.blockOf(file!, address, about))
    queueMicrotask(() => this.queue.remove(id))
    return address
  }

  /** @param pasted the picture as it stood in a pasted text, with its size */
  private blockOf({ name, type }: File, address: string, pasted?: Node): Node {
    const { schema } = this.editor
    const { enhancedImage, paragraph } = schema.nodes
    if (pasted) return enhancedImage!.create({ ...pasted.attrs, src: address })
    if (type.startsWith('image/')) return enhancedImage!.create({ src: address, alt: name })
    return paragraph!.create(null, schema.text(name || '附件', [schema.marks.link!.create({ href: address })]))
  }

  private insert(id: string, block: Node): void {
    const { selection, tr } = this.editor.state
    const places = [...this.places]
    const index = places.findIndex(([known]) => known === id)
    const [, { at }] = places[index]!
    const { parent } = tr.doc.resolve(at)
    // a cell always has a line: the one of an empty cell makes way, unless the cursor is in it
    const isEmptyCell = parent.type.spec.isolating && parent.content.size === 2 && selection.from !== at + 1
    const { to } = isEmptyCell
      ? { to: tr.replaceWith(at, at + 2, block).mapping.map(at + 2) }
      : putApart(tr, at, [block], selection.empty && selection.from === at)
    changeQuietly(this.editor, closeHistory(tr))
    this.places.delete(id)
    // files that were added there later come behind it
    for (const [later, place] of places.slice(index + 1))
      if (place.at === at) this.places.set(later, { ...place, at: to })
  }
}

/** A change beside a word that an input method is still putting together would tear it apart. */
async function wordEnd({ view }: Editor): Promise<void> {
  while (view.composing) {
    await new Promise((resolve) => view.dom.addEventListener('compositionend', resolve, { once: true }))
    // until the editor has read the word
    await new Promise((resolve) => setTimeout(resolve, 50))
  }
}

export function addressOf({ code, message, data }: EditorApiResponse<AttachmentUploadResult>): string {
  if (code !== 200) throw new ClientError(code, message || '上传失败')
  const address = buildAttachmentLink(data, message)
  if (!/^https?:/i.test(address)) throw new ClientError(undefined, '上传失败')
  return address
}
