import type { Editor } from '@tiptap/core'
import type { Node, Slice } from '@tiptap/pm/model'
import { NodeSelection } from '@tiptap/pm/state'
import type { Transform } from '@tiptap/pm/transform'
import { admitPictures } from '../../../markdown'
import { ClientError } from '../../../shell/api'
import { judge, UploadQueue } from '../../../uploads'
import type { AttachmentUploadResult, EditorApiResponse, UploadTarget } from '../../records'
import { editorMessage } from '../../service/editorMessage'
import { changeQuietly, setCursor } from '../cursor'
import { contextOf } from '../instanceContext'
import { makeLine, putApart } from '../passage/putApart'
import { buildAttachmentLink } from './buildAttachmentLink'
import { asFile, type FileOnWay, filesOnWay } from './fileOnWay'
import { SentFiles } from './SentFiles'

/** Types, and endings for files whose type the system doesn't know. */
const ACCEPTED =
  'image/png image/jpeg image/gif image/webp application/octet-stream png jpg jpeg gif webp pdf doc docx txt md'.split(
    ' ',
  )

/** Of transactions in which files have arrived. */
export const ARRIVAL = 'fileArrival'

/** Files on their way into the document: exactly those that a `fileOnWay` stands for in it. */
export class DocumentUploads {
  readonly queue = new UploadQueue<string, FileOnWay>({
    // one after the other, so that they keep their order
    atOnce: 1,
    store: ({ about }, { signal, onProgress }) =>
      this.store(about!, { abortSignal: signal, onProgress: (percent) => onProgress(percent / 100) }),
  })
  /** What stands in the text for those that have arrived: done again, or pasted once more, they are there at once. */
  private readonly arrived = new Map<string, Node>()
  /** By the ids that stand for them in HTML. The files themselves are held by the document, its history and the last copy. */
  private readonly known = new Map<string, WeakRef<FileOnWay>>()
  copy?: Slice
  private readonly sent = new SentFiles()

  constructor(private readonly editor: Editor) {
    editor.on('transaction', ({ transaction }) => transaction.docChanged && this.follow())
    editor.on('destroy', () => this.queue.clear())
  }

  /** Answers the id for its place in HTML that is about to be read. */
  expect(file: File): string {
    const id = crypto.randomUUID()
    this.known.set(id, new WeakRef({ id, file }))
    return id
  }

  find(id: string): Partial<FileOnWay> | undefined {
    return this.arrived.has(id) ? { id } : this.known.get(id)?.deref()
  }

  /**
   * Answers whether any is taken.
   * @param place without it they come in place of the selection, and the user writes on behind them
   */
  add(files: readonly File[], place?: number): boolean {
    const taken = files.filter((file) => {
      const { refusals } = judge([file], { kinds: [{ accept: ACCEPTED }], wrongKind: `不支持 "${file.name}" 类型上传` })
      for (const refusal of refusals) editorMessage.error(refusal)
      return refusals.length === 0
    })
    if (taken.length === 0) return false
    const { schema, selection, tr } = this.editor.state
    const blocks = taken.map((file) =>
      schema.nodes.fileOnWay!.create({ id: crypto.randomUUID(), file, alt: file.name }),
    )
    if (place === undefined) {
      const { to } = putApart(tr, tr.deleteSelection().mapping.map(selection.from, -1), blocks, true)
      makeLine(tr, to, selection.to)
      setCursor(tr, to)
      this.editor.view.dispatch(tr.scrollIntoView())
    } else {
      putApart(tr, place, blocks, false)
      changeQuietly(this.editor, tr)
    }
    return true
  }

  /** @param id without it, all of them */
  remove(id?: string): void {
    const { doc, tr } = this.editor.state
    for (const { file, at } of filesOnWay(doc).toReversed())
      if (id === undefined || id === file.id) tr.delete(at, at + 1)
    if (tr.docChanged) changeQuietly(this.editor, tr)
  }

  /** Puts those that have arrived into their places. */
  place<Change extends Transform>(tr: Change): Change {
    for (const { file, at } of filesOnWay(tr.doc).toReversed()) {
      const block = this.arrived.get(file.id)
      if (block) tr.replaceWith(at, at + 1, block)
    }
    return tr
  }

  private follow(): void {
    const wanted = new Map(filesOnWay(this.editor.state.doc).map(({ file }) => [file.id, file]))
    for (const [id, about] of wanted) this.known.set(id, new WeakRef(about))
    for (const { id } of this.queue.files.getState()) if (!wanted.delete(id)) this.queue.remove(id)
    for (const [id, about] of wanted) {
      const { file } = about
      this.queue.put([{ id, name: file.name, size: file.size, file, about }])
    }
  }

  private async store(about: FileOnWay, news: Partial<UploadTarget>): Promise<string> {
    const { editor } = this
    const { id, file } = about
    const { services, chatId, uid = 0 } = contextOf(editor).get()
    if (!services || !chatId) throw new ClientError(undefined, '这篇文档不属于任何对话，不能上传文件')
    const known = this.sent.find(file)
    const address =
      (known && (await known)) ??
      addressOf(await services.attachmentApiService.uploadAttachment(file, { chatId, uid, ...news }))
    this.sent.add(file, address)
    await wordEnd(editor)
    this.arrived.set(id, this.blockOf(about, address))
    if (editor.isDestroyed) return address
    const { selection, tr } = editor.state
    const isSelected = selection instanceof NodeSelection && selection.node.attrs.id === id
    // taken out of the text and brought back meanwhile, it has come all the same
    if (!this.place(tr).docChanged) return address
    // no step of its own: one step back takes it away together with what it came in
    changeQuietly(editor, tr.setMeta('addToHistory', false).setMeta(ARRIVAL, true))
    if (isSelected) editor.commands.setNodeSelection(tr.mapping.map(selection.from, -1))
    return address
  }

  private blockOf({ file, alt, title, width, height }: FileOnWay, address: string): Node {
    const { schema } = this.editor
    const { enhancedImage, paragraph } = schema.nodes
    if (!file.type.startsWith('image/')) {
      const link = schema.marks.link!.create({ href: address })
      return asFile(paragraph!.create(null, schema.text(file.name || '附件', [link])))
    }
    admitPictures([address])
    return enhancedImage!.create({ src: address, alt, title, width, height })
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
