import type { Editor } from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'
import { NodeSelection } from '@tiptap/pm/state'
import { admitPictures } from '../../../markdown'
import { ClientError } from '../../../shell/api'
import { type QueuedFile, UploadQueue } from '../../../uploads'
import type { AttachmentUploadResult, EditorApiResponse, UploadTarget } from '../../records'
import { changeQuietly, setCursor } from '../cursor'
import { contextOf } from '../instanceContext'
import { makeLine, putApart } from '../passage/putApart'
import { buildAttachmentLink } from './buildAttachmentLink'

/** Types, and endings for files whose type the system doesn't know. */
const ACCEPTED =
  'image/png image/jpeg image/gif image/webp application/octet-stream png jpg jpeg gif webp pdf doc docx txt md'.split(
    ' ',
  )

/** Files on their way into the document: exactly those that a `fileOnWay` stands for in it. */
export class DocumentUploads {
  readonly queue = new UploadQueue({
    // one after the other, so that they keep their order
    atOnce: 1,
    store: (item, { signal, onProgress }) =>
      this.store(item, { abortSignal: signal, onProgress: (percent) => onProgress(percent / 100) }),
  })
  /** Also those that were taken out of the text: undo or a paste may bring them back. */
  private readonly files = new Map<string, File>()
  /** Where the service has those that have arrived: done again, or pasted once more, they are there at once. */
  private readonly addresses = new Map<string, string>()

  constructor(private readonly editor: Editor) {
    editor.on('transaction', ({ transaction }) => transaction.docChanged && this.follow())
    editor.on('destroy', () => this.queue.clear())
  }

  has(id: string): boolean {
    return this.files.has(id)
  }

  /** Answers the id for its place in the text. */
  expect(file: File, id: string = crypto.randomUUID()): string {
    this.files.set(id, file)
    return id
  }

  /**
   * Answers whether any is taken.
   * @param place without it they come in place of the selection, and the user writes on behind them
   */
  add(files: readonly File[], place?: number): boolean {
    const kinds = [{ accept: ACCEPTED }]
    const taken = files.flatMap((file) =>
      this.queue.add([file], { kinds, wrongKind: `不支持 "${file.name}" 类型上传` }),
    )
    if (taken.length === 0) return false
    const { schema, selection, tr } = this.editor.state
    const blocks = taken.map(({ id, name, file }) =>
      schema.nodes.fileOnWay!.create({ id: this.expect(file!, id), alt: name }),
    )
    if (place === undefined) {
      const { to } = putApart(tr.deleteSelection(), tr.selection.from, blocks, true)
      makeLine(tr, to, selection.to)
      setCursor(tr, to)
      this.editor.view.dispatch(tr.scrollIntoView())
    } else {
      putApart(tr, place, blocks, false)
      changeQuietly(this.editor, tr)
    }
    return true
  }

  remove(id: string): void {
    const { tr } = this.editor.state
    for (const { at } of this.places(id).toReversed()) tr.delete(at, at + 1)
    changeQuietly(this.editor, tr)
  }

  private places(id?: string): { node: Node; at: number }[] {
    const places: { node: Node; at: number }[] = []
    this.editor.state.doc.descendants((node, at) => {
      if (node.type.name === 'fileOnWay' && (id === undefined || node.attrs.id === id)) places.push({ node, at })
      return !node.isTextblock
    })
    return places
  }

  private follow(): void {
    if (this.files.size === 0) return
    const wanted = new Set(this.places().map(({ node }) => String(node.attrs.id)))
    for (const { id } of this.queue.files.getState()) if (!wanted.delete(id)) this.queue.remove(id)
    for (const id of wanted) {
      const file = this.files.get(id)!
      this.queue.put([{ id, name: file.name, size: file.size, file }])
    }
  }

  private async store({ id, file }: QueuedFile, news: Partial<UploadTarget>): Promise<string> {
    const { services, chatId, uid = 0 } = contextOf(this.editor).get()
    if (!services || !chatId) throw new ClientError(undefined, '这篇文档不属于任何对话，不能上传文件')
    const address =
      this.addresses.get(id) ??
      addressOf(await services.attachmentApiService.uploadAttachment(file!, { chatId, uid, ...news }))
    this.addresses.set(id, address)
    await wordEnd(this.editor)
    if (news.abortSignal?.aborted) return address
    if (file!.type.startsWith('image/')) admitPictures([address])
    const { selection, tr } = this.editor.state
    const isSelected = selection instanceof NodeSelection && selection.node.attrs.id === id
    for (const { node, at } of this.places(id).toReversed())
      tr.replaceWith(at, at + 1, this.blockOf(file!, address, node))
    // no step of its own: one step back takes it away together with what it came in
    changeQuietly(this.editor, tr.setMeta('addToHistory', false))
    if (isSelected) this.editor.commands.setNodeSelection(tr.mapping.map(selection.from, -1))
    return address
  }

  private blockOf({ name, type }: File, address: string, { attrs }: Node): Node {
    const { schema } = this.editor
    const { enhancedImage, paragraph } = schema.nodes
    if (type.startsWith('image/')) return enhancedImage!.create({ ...attrs, src: address })
    return paragraph!.create(null, schema.text(name || '附件', [schema.marks.link!.create({ href: address })]))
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
