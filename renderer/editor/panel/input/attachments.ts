/*
 * Decides which files may go along with a question and how they are uploaded. Chosen files first
 * get a usable type from `withType`, then `rulesFor` gives the limits and the texts for the user,
 * and the queue from `createAttachments` sends each file to the service. The same type lists serve
 * the file dialog, the rules and the upload, so a new type is added in one place.
 */
import type { FileRules } from '../../../uploads'
import { ClientError } from '../../../shell/api'
import { type QueuedFile, UploadQueue } from '../../../uploads'
import type { ChatAttachment } from '../../chat/EditorChatMessage'
import type { AttachmentApiService } from '../../service/AttachmentApiService'

export const MOST_FILES = 10
const MOST_MEGABYTES = 10
/** For uploads of whom the service doesn't know. */
const UID = 12_345

const DOCUMENT_TYPES: Record<string, string> = {
  pdf: 'application/pdf',
  doc: 'application/msword',
  docx: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
}
const PICTURE_TYPES = ['image/jpeg', 'image/png', 'image/webp', 'image/gif']

/**
 * Documents are listed by ending as well as by type, ".pdf,application/pdf,…", for systems that
 * don't know the type.
 */
export const acceptedFiles = (isPicture: boolean): string =>
  isPicture
    ? PICTURE_TYPES.join()
    : Object.entries(DOCUMENT_TYPES)
        .flatMap(([name, type]) => [`.${name}`, type])
        .join()

/** What the user is told depends on the files. */
export function rulesFor(files: readonly File[], listed: number, isPicture: boolean): FileRules {
  // Exactly 10 MB still passes. The texts below are made in advance, whichever is needed: with
  // three large files a, b and c it reads "3 个文件…：a, b 等".
  const large = files.filter(({ size }) => size > MOST_MEGABYTES * 1024 * 1024)
  const names = large.slice(0, 2).map(({ name }) => name)
  // With 7 files listed 3 places are free, so of 5 new ones the text speaks of the first 3.
  const free = Math.max(0, MOST_FILES - listed)
  return {
    kinds: [
      {
        accept: isPicture ? PICTURE_TYPES : Object.values(DOCUMENT_TYPES),
        size: MOST_MEGABYTES,
        tooLarge:
          large.length > 1
            ? `${large.length} 个文件大小超过10MB，无法上传：${names.join(', ')}${large.length > 2 ? ' 等' : ''}`
            : `文件 "${names[0]}" 大小超过10MB，无法上传`,
      },
    ],
    wrongKind: isPicture
      ? '文件类型不支持，仅支持图片文件 (JPEG, PNG, WebP, GIF)'
      : '文件类型不支持，仅支持 PDF、Word 文档 (.pdf, .doc, .docx)',
    count: MOST_FILES,
    fillsUp: true,
    tooMany: free
      ? `选择了 ${files.length - large.length} 个有效文件，但只能添加前 ${free} 个 (最大限制 10个)`
      : '已达到最大文件数量限制 (10个)，请先删除一些文件',
  }
}

/** Some systems don't know the type of documents: their name tells it. */
export function withType(file: File): File {
  // The ending is compared in lower case: "稿子.PDF" gives "application/pdf".
  const type = DOCUMENT_TYPES[file.name.split('.').at(-1)!.toLowerCase()]
  const isUnknown = !file.type || file.type === 'application/octet-stream'
  // The copy keeps name, content and date, so it is still recognised as the same file. A type that
  // the system did give is left alone.
  return isUnknown && type ? new File([file], file.name, { type, lastModified: file.lastModified }) : file
}

/** Files that go along with a question. */
export function createAttachments(
  service: Pick<AttachmentApiService, 'uploadDocument'>,
  chatId: string | number,
): UploadQueue<ChatAttachment> {
  // The service counts in percent, the queue in shares of one: 40 becomes 0.4, and 100 stops at
  // 0.95 until the answer is there.
  const store = async ({ file, size }: QueuedFile<ChatAttachment>, { signal, onProgress }: Progress) => {
    const { code, message, data } = await service.uploadDocument(file!, {
      chatId,
      uid: UID,
      allowedTypes: [...PICTURE_TYPES, ...Object.values(DOCUMENT_TYPES)],
      abortSignal: signal,
      // the service works on what has arrived
      onProgress: (percent) => onProgress(Math.min(95, percent) / 100),
    })
    // Code 200 without data is a failure, too.
    if (code !== 200 || !data) throw new ClientError(code, message || '上传失败')
    const { fileId, fileName, contentType, url, fileSize = size } = data
    return { fileId, fileName, contentType, url, contentLength: fileSize }
  }
  return new UploadQueue<ChatAttachment>({ store })
}

interface Progress {
  signal: AbortSignal
  onProgress: (share: number) => void
}
