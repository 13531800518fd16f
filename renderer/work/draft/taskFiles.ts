/** Files on their way to the task assistant. */
import { artifactExtension } from '../../answers'
import { requestAttachmentUploadUrl, type TaskAttachment } from '../../conversation'
import type { Id } from '../../../shared/service/endpoint'
import { CLIENT_ERROR, ClientError } from '../../shell/api'
import { extensionOf } from '../../shell/utilities/fileKinds'
import { type ProgressOptions, type QueuedFile, sendWithProgress } from '../../uploads'

/** Where a file of the next task lies. */
export interface TaskFile {
  /** On the web. */
  address?: string
  /** At the task assistant. */
  storageKey?: string
}
type DraftFile = QueuedFile<TaskFile>

const UNKNOWN_TYPE = 'application/octet-stream'
const office = 'application/vnd.openxmlformats-officedocument'
/**
 * Consulted only when the file itself carries no type. The keys are lower case and have no dot, so
 * a lookup succeeds only if `extensionOf` gives that form.
 */
const MIME_TYPES: Readonly<Record<string, string>> = {
  pdf: 'application/pdf',
  doc: 'application/msword',
  docx: `${office}.wordprocessingml.document`,
  xls: 'application/vnd.ms-excel',
  xlsx: `${office}.spreadsheetml.sheet`,
  ppt: 'application/vnd.ms-powerpoint',
  pptx: `${office}.presentationml.presentation`,
  csv: 'text/csv',
  txt: 'text/plain',
  md: 'text/markdown',
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  webp: 'image/webp',
}

/**
 * `||` instead of `??`, because a browser reports a type it doesn't know as an empty string, which
 * has to fall through to the table as well.
 */
export const mimeTypeOf = ({ name, file }: Pick<DraftFile, 'name' | 'file'>): string =>
  file?.type || MIME_TYPES[extensionOf(name)] || UNKNOWN_TYPE

/** As the task assistant takes it; nothing for what it couldn't find. */
export function toAttachment(draft: DraftFile): TaskAttachment[] {
  const { name, stored: { address, storageKey } = {} } = draft
  // One stored place is enough, the web address or the key. With neither, as before an upload has
  // ended, the list is empty.
  if (!name || !(address || storageKey)) return []
  return [
    {
      ...(storageKey && { storageKey }),
      ...(address && { url: address, attachmentUrl: address, downloadUrl: address }),
      filename: name,
      mimeType: mimeTypeOf(draft),
      fileType: extensionOf(name),
    },
  ]
}

export async function putFileToSignedUrl(address: string, body: Blob, type: string, options: ProgressOptions) {
  const headers: Record<string, string> = type ? { 'Content-Type': type } : {}
  const answer = await sendWithProgress(address, headers, body, { ...options, method: 'PUT' })
  // An answer reached through a redirect doesn't count, even with status 200: it comes from
  // another address than the one the file was put to.
  const isStored = answer.status >= 200 && answer.status < 300 && !answer.isRedirected
  if (!isStored) throw new ClientError(CLIENT_ERROR.transport, `上传文件失败: ${answer.statusText}`)
}

/** Resolves the key under which the file is stored. */
export async function uploadTaskFile(chatId: Id, file: File, options: Required<ProgressOptions>): Promise<string> {
  const mimeType = mimeTypeOf({ name: file.name, file })
  // The id goes out as a number, so the conversation must have a numeric one by now: an empty id
  // would become 0.
  const wanted = { chatId: Number(chatId), filename: file.name, mimeType }
  const { uploadUrl, storageKey } = await requestAttachmentUploadUrl(wanted, options.signal)
  // The type is the one the address was requested for. A failed upload throws here, so a key is
  // returned only for a file that was stored.
  await putFileToSignedUrl(uploadUrl, file, mimeType, options)
  return storageKey
}

/**
 * Works before the upload too: the address is undefined then, and name and type have to do.
 */
export const extensionOfDraft = (draft: DraftFile): string =>
  artifactExtension(draft.name, mimeTypeOf(draft), draft.stored?.address)
