import { CHAT_TYPE, FILE_STATUS } from '../../shared/files'
import type { Id } from '../../shared/service/endpoint'
import type { NewFile, StoredFile } from '../../shared/service/files'
import type { Account } from '../account/accounts'
import { Refusal } from '../http/refusal'
import { keptMap, nextNumber } from '../keeping/kept'

/** Code of the refusal by which pages know that no more files can come today. */
const DAILY_LIMIT = 104003
const PROCESSING_MS = 5_000
const PROCESSED = new Set([CHAT_TYPE.LongAudio, CHAT_TYPE.LongVideo, CHAT_TYPE.Contract])

/** A file that an account has stored, whatever it is used for. */
export interface LibraryFile extends StoredFile {
  fileName: string
  fileUrl: string
  createdAt: number
  /** When the service has looked through it. */
  readyAt: number
  /** Why it can't be used. */
  failure?: string
}

const libraries = keptMap<string, Map<string, LibraryFile>>('libraries')

export function libraryOf(account: Account): Map<string, LibraryFile> {
  let library = libraries.get(account.id)
  if (!library) libraries.set(account.id, (library = new Map()))
  return library
}

/** Videos and links are known by another kind of id. */
const hasLinkId = (type?: number) => type === CHAT_TYPE.LongVideo || type === CHAT_TYPE.ExtraLink

export const idOf = ({ linkId, fileId }: StoredFile): Id => linkId ?? fileId ?? ''

export function keepFile(account: Account, file: NewFile): LibraryFile {
  if (account.uploadsLeft !== undefined && --account.uploadsLeft < 0)
    throw new Refusal('今日上传的文件数量已达上限，请明天再试', DAILY_LIMIT)
  const isProcessed = PROCESSED.has(file.businessType ?? CHAT_TYPE.MultiDocument)
  if (!file.fileName || !file.fileUrl) throw new Refusal('缺少文件名或地址')
  const failure = file.fileName.includes('失败') ? '文件内容无法识别' : undefined
  if (failure && !isProcessed) throw new Refusal(failure)
  const id = nextNumber('file')
  const now = Date.now()
  const kept: LibraryFile = {
    ...file,
    ...(hasLinkId(file.businessType) ? { linkId: id } : { fileId: id }),
    createdAt: now,
    readyAt: isProcessed ? now + PROCESSING_MS : now,
    failure,
  }
  libraryOf(account).set(String(id), kept)
  return kept
}

export function statusOf({ readyAt, failure }: LibraryFile): FILE_STATUS {
  if (readyAt > Date.now()) return FILE_STATUS.UPLOAD
  return failure ? FILE_STATUS.FAIL : FILE_STATUS.SUCCESS
}

/** A file as lists show it. */
export function toStoredFile({ createdAt, readyAt, failure, ...file }: LibraryFile): StoredFile {
  const status = statusOf({ ...file, createdAt, readyAt, failure })
  return {
    ...file,
    fileStatus: status,
    uploadStatus: status,
    progress: status === FILE_STATUS.SUCCESS ? 1 : 0.9,
    errorMsg: status === FILE_STATUS.FAIL ? failure : '',
    createTime: new Date(createdAt).toISOString(),
  }
}

/** A file may be known from its upload and be sent along with the question once more. */
export function joinFiles(sent: StoredFile[], bound: StoredFile[]): StoredFile[] {
  const known = new Set(bound.map(({ fileUrl }) => fileUrl))
  return [...bound, ...sent.filter(({ fileUrl }) => !known.has(fileUrl))]
}
