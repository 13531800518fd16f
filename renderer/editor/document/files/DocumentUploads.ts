import type { Editor } from '@tiptap/core'
import type { Transaction } from '@tiptap/pm/state'
import { admitPictures } from '../../../markdown'
import { ClientError } from '../../../shell/api'
import { type QueuedFile, UploadQueue } from '../../../uploads'
import type { AttachmentUploadResult, EditorApiResponse, UploadTarget } from '../../records'
import { contextOf } from '../instanceContext'
import { buildAttachmentLink } from './buildAttachmentLink'

/** Types, and endings for files whose type the system doesn't know. */
const ACCEPTED =
  'image/png image/jpeg image/gif image/webp application/octet-stream png jpg jpeg gif webp pdf doc docx txt md'.split(
    ' ',
  )

/** Files on their way into the document. Each comes to stand where it was dropped, wherever that place has moved. */
export class DocumentUploads {
  readonly queue = new UploadQueue({
    // one after the other, so that they keep their order
    atOnce: 1,
    store: (item, { signal, onProgress }) =>
      this.store(item, { abortSignal: signal, onProgress: (percent) => onProgress(percent / 100) }),
  })
  private readonly places = new Map<string, number>()

  constructor(private readonly editor: Editor) {
    editor.on('transaction', this.follow)
    editor.on('destroy', () => this.queue.clear())
  }

  add(files: readonly File[], at: number): void {
    for (const file of files) {
      const kinds = [{ accept: ACCEPTED }]
      const [taken] = this.queue.add([file], { kinds, wrongKind: `不支持 "${file.name}" 类型上传` })
      if (taken) this.places.set(taken.id, at)
    }
  }

  private readonly follow = (event: { transaction: Transaction; appendedTransactions?: Transaction[] }): void => {
    for (const { mapping } of [event.transaction, ...(event.appendedTransactions ?? [])])
      for (const [id, at] of this.places) this.places.set(id, mapping.map(at))
  }

  private async store({ id, file }: QueuedFile, news: Partial<UploadTarget>): Promise<string> {
    const { services, chatId, uid = 0 } = contextOf(this.editor).get()
    if (!services || !chatId) throw new ClientError(undefined, '这篇文档不属于任何对话，不能上传文件')
    const address = addressOf(await services.attachmentApiService.uploadAttachment(file!, { chatId, uid, ...news }))
    if (file!.type.startsWith('image/')) admitPictures([address])
    this.insert(file!, address, this.places.get(id))
    this.places.delete(id)
    queueMicrotask(() => this.queue.remove(id))
    return address
  }

  private insert({ name, type }: File, address: string, at = this.editor.state.selection.to): void {
    const link = { type: 'text', text: name || '附件', marks: [{ type: 'link', attrs: { href: address } }] }
    this.editor
      .chain()
      .insertContentAt(
        at,
        type.startsWith('image/')
          ? { type: 'enhancedImage', attrs: { src: address, alt: name } }
          : { type: 'paragraph', content: [link] },
      )
      .focus()
      .run()
  }
}

export function addressOf({ code, message, data }: EditorApiResponse<AttachmentUploadResult>): string {
  if (code !== 200) throw new ClientError(code, message || '上传失败')
  const address = buildAttachmentLink(data, message)
  if (!/^https?:/i.test(address)) throw new ClientError(undefined, '上传失败')
  return address
}
