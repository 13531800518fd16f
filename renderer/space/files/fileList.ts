/** What the personal space shows: the service's files, joined by those that are still on their way. */
import { CHAT_TYPE, FILE_STATUS, type UploadFileRecord } from '../../../shared/files'
import type { StoredFile } from '../../../shared/service/files'
import { extensionOf } from '../../shell/utilities/fileKinds'
import { DOC_CAN_ACTION, fileSizeText, type SpaceKind, spaceKindOf } from '../../uploads'

export interface FileQuery {
  /** Absent: all. */
  kind?: SpaceKind
  keyWord: string
}

/** What the files of each kind are used for. */
export const BUSINESS_TYPES: Readonly<Record<SpaceKind, CHAT_TYPE[]>> = {
  DOCUMENT: [
    CHAT_TYPE.MultiDocument,
    CHAT_TYPE.Contract,
    CHAT_TYPE.Research,
    CHAT_TYPE.DataAnalysis,
    CHAT_TYPE.DocBot,
    CHAT_TYPE.DOCUMENT,
    CHAT_TYPE.DEEP_REPORT,
  ],
  IMAGE: [CHAT_TYPE.LongVideo],
  AUDIO: [CHAT_TYPE.LongAudio],
  OCR: [CHAT_TYPE.OCR, CHAT_TYPE.OCR_TRANS, CHAT_TYPE.OCR_MD, CHAT_TYPE.LIGHT_APP_OCR, CHAT_TYPE.IMAGE],
}

export function toRecord(file: StoredFile): UploadFileRecord {
  const { fileId = null, linkId, fileName = '', fileUrl = '', fileSize, businessType, createTime, errorMsg } = file
  const kinds = Object.keys(BUSINESS_TYPES) as SpaceKind[]
  const status = (file.fileStatus as FILE_STATUS | undefined) ?? FILE_STATUS.SUCCESS
  return {
    fileUid: '',
    fileBusinessKey: file.fileBusinessKey,
    fileId,
    linkId,
    fileName,
    fileUrl,
    fileSize: fileSizeText(fileSize ?? ''),
    businessType,
    createTime,
    errorMsg,
    type:
      spaceKindOf(extensionOf(fileName)) ??
      kinds.find((kind) => BUSINESS_TYPES[kind].some((one) => one === businessType)),
    uploadStatus: status,
    fileStatus: status,
    progress: status === FILE_STATUS.SUCCESS ? 1 : 0.9,
  }
}

/** The same before and after the service knows the file. */
export const fileKey = ({ fileUid, fileBusinessKey, linkId, fileId }: UploadFileRecord): string =>
  String(fileUid || fileBusinessKey || linkId || fileId)

export const isFitting = ({ fileName, type }: UploadFileRecord, { kind, keyWord }: FileQuery): boolean =>
  (!kind || type === kind) && fileName.toLowerCase().includes(keyWord.toLowerCase())

/** While a file is on its way, the page's own record of it holds. */
export function joinFiles(
  uploads: readonly UploadFileRecord[],
  stored: readonly UploadFileRecord[],
  query: FileQuery,
): UploadFileRecord[] {
  const known = new Set(stored.map(fileKey))
  const own = uploads.filter(
    (file) => isFitting(file, query) && (file.uploadStatus !== FILE_STATUS.SUCCESS || !known.has(fileKey(file))),
  )
  const held = new Set(own.map(fileKey))
  return [...own.toReversed(), ...stored.filter((file) => !held.has(fileKey(file)))]
}

export const isReady = ({ uploadStatus }: UploadFileRecord): boolean => uploadStatus === FILE_STATUS.SUCCESS

/** The service has got it and isn't done with it. */
export const isProcessing = ({ uploadStatus, fileId, linkId }: UploadFileRecord): boolean =>
  (uploadStatus === FILE_STATUS.UPLOAD || uploadStatus === FILE_STATUS.PEDDING) && Boolean(fileId || linkId)

type FileAction = keyof typeof DOC_CAN_ACTION
/** The others take one file at a time. */
const takesMany = new Set<FileAction>(['write', 'img'])

/** Whether an action takes all of these files. */
export const canDo = (action: FileAction, files: readonly UploadFileRecord[]): boolean =>
  (takesMany.has(action) ? files.length > 0 : files.length === 1) &&
  files.every(({ fileName }) => DOC_CAN_ACTION[action].includes(extensionOf(fileName)))
