/*
 * Uploads files for a conversation, either given directly or fetched from a web address first.
 * Every upload ends in store, which builds the body and makes the call. Document and picture
 * uploads check type and size beforehand and send names along; the other two do neither.
 */
import { editor } from '../../../shared/service/editor'
import type { AttachmentService, UploadTarget } from '../records'
import { BaseApiService } from './BaseApiService'

const MIB = 1024 * 1024

const DOCUMENT_TYPES = [
  'application/pdf',
  'application/msword',
  'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  'text/plain',
  'text/markdown',
]

const PICTURE_TYPES = ['image/jpeg', 'image/png', 'image/gif', 'image/webp']

interface Limits {
  /** Bytes. */
  maxSize?: number
  /** "image/*" allows all pictures. */
  allowedTypes?: string[]
}

const namesOf = ({ type, name }: File) => ({
  fileType: type.startsWith('image/') ? 'image' : 'document',
  originalName: name,
})

export class AttachmentApiService extends BaseApiService implements AttachmentService {
  uploadAttachment(file: File, to: UploadTarget) {
    return this.store(file, to)
  }

  /** Rejects what it doesn't take before anything is sent. */
  async uploadDocument(
    file: File,
    { maxSize = 10 * MIB, allowedTypes = DOCUMENT_TYPES, ...to }: UploadTarget & Limits,
  ) {
    requireFit(file, { maxSize, allowedTypes })
    return this.store(file, to, namesOf(file))
  }

  async uploadImage(file: File, { maxSize = 5 * MIB, allowedTypes = PICTURE_TYPES, ...to }: UploadTarget & Limits) {
    // As the method is async, what this throws reaches the caller as a rejection, not as an
    // exception at the call.
    requireFit(file, { maxSize, allowedTypes }, '图片')
    return this.store(file, to, namesOf(file))
  }

  /** Takes in a file of the web. */
  async uploadFromUrl(url: string, { filename, ...to }: UploadTarget & { filename?: string }) {
    return this.store(await download(url, filename, to.abortSignal), to)
  }

  private store(
    file: File,
    { chatId, uid, abortSignal, onProgress }: UploadTarget,
    names?: ReturnType<typeof namesOf>,
  ) {
    const body = { file, chatId, uid, ...names }
    return this.call(
      editor.uploadAttachment,
      { body, signal: abortSignal },
      onProgress && { onProgress: (share) => onProgress(Math.round(share * 100)) },
    )
  }
}

function requireFit({ type, size }: File, { maxSize, allowedTypes }: Required<Limits>, kind = ''): void {
  const isAllowed = allowedTypes.some((allowed) =>
    allowed.endsWith('/*') ? type.startsWith(allowed.slice(0, -1)) : type === allowed,
  )
  if (!isAllowed) throw new Error(`不支持的${kind || '文件'}格式: ${type}`)
  // A file of exactly maxSize still passes.
  if (size > maxSize) throw new Error(`${kind}文件过大，最大允许 ${Math.round(maxSize / MIB)}MB`)
}

async function download(url: string, filename?: string, signal?: AbortSignal): Promise<File> {
  try {
    // a pasted page may name files of this computer
    if (!/^https?:/i.test(url)) throw new Error('只能下载网络地址')
    const response = await fetch(url, { signal })
    if (!response.ok) throw new Error(`下载文件失败: ${response.statusText}`)
    const content = await response.blob()
    // A given name wins. Otherwise the last part of the path counts, without the query:
    // /a/b.png?x=1 gives b.png, while a path that ends in a slash falls through to the fixed name.
    const name = filename || new URL(url).pathname.split('/').at(-1) || 'unknown_file'
    return new File([content], name, { type: content.type })
  } catch (error) {
    // An abort ends up here too, so callers can tell it from other failures only by the cause.
    throw new Error(`从URL上传文件失败: ${error instanceof Error ? error.message : '未知错误'}`, { cause: error })
  }
}
