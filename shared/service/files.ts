import { endpoint, type Id } from './endpoint'

/** A file of a conversation. Outside links and videos have a `linkId` in place of a `fileId`. */
export interface StoredFile {
  fileId?: Id
  linkId?: Id
  fileName?: string
  fileSize?: number | string
  /** Address in the object store. */
  fileUrl?: string
  /** A `CHAT_TYPE` number. */
  businessType?: number
  /** A `FILE_STATUS` number. */
  fileStatus?: number
  /** The upload's own key, given by the page. */
  fileBusinessKey?: string
  createTime?: string
  /** Why it failed. */
  errorMsg?: string
  [field: string]: unknown
}

export interface NewFile {
  /** Absent for audio and video. */
  chatId?: Id
  fileName: string
  /** Bytes. */
  fileSize: number
  fileUrl: string
  businessType?: number
  fileBusinessKey: string
  /** 1 in the branded writing feature. */
  specialType?: number
}

interface FileIds {
  fileIds?: Id[]
  linkIds?: Id[]
}
type ProgressRequest = FileIds & { businessType?: number }

export const files = {
  save: endpoint<{ body: NewFile; answer: StoredFile | Id }>('POST', 'zidezeze-longcontext/chat/enhance/saveFile'),
  bind: endpoint<{ body: FileIds & { chatId: Id; businessType?: number } }>(
    'POST',
    'zidezeze-longcontext/chat/enhance/batchBindFile',
  ),
  /** For the reading page. */
  bindForReading: endpoint<{ body: FileIds & { chatId: Id; businessType: 0; question: string } }>(
    'POST',
    'zidezeze-longcontext/ai-reader/file-manage/batchBindFile',
  ),
  /** Stops the processing of a file that is still on its way. */
  cancel: endpoint<{ body: { chatId?: Id; linkId?: Id; fileId?: Id; fileBusinessKey?: string } }>(
    'POST',
    'zidezeze-longcontext/chat/enhance/cancelFile',
  ),
  /** Takes a processed file out of its conversation. */
  unbind: endpoint<{ body: { chatId: Id; fileId?: Id; linkId?: Id } }>(
    'POST',
    'zidezeze-longcontext/chat/enhance/unbindFile',
  ),
  /** Deletes for good. */
  remove: endpoint<{ body: FileIds & { businessType?: number; chatId?: Id } }>(
    'POST',
    'zidezeze-longcontext/chat/enhance/deleteFile',
  ),
  /** Keyed by `linkId`, else `fileId`; the values are `FILE_STATUS` numbers. */
  progress: endpoint<{ body: ProgressRequest; answer: Record<string, number> }>(
    'POST',
    'zidezeze-longcontext/chat/enhance/getProgress',
  ),
  progressWithReasons: endpoint<{
    body: ProgressRequest
    answer: Record<string, { fileStatus: number; errorMsg?: string }>
  }>('POST', 'zidezeze-longcontext/chat/enhance/getProgressV2'),
  /** Resolves the address of the file's PDF rendition. */
  pdf: endpoint<{ query: { fileId: Id }; answer: string }>('GET', 'zidezeze-longcontext/chat/enhance/getPdfFile'),
  processing: endpoint<{ query: { keyWord: string }; answer: StoredFile[] }>(
    'GET',
    'zidezeze-longcontext/chat/enhance/historyFilesProcessing',
  ),
}

/** Leave to put one object into the store. All of it travels back as it came. */
export interface UploadSignature {
  authorization: string
  date: string
  /** Where the object goes; holds a query already. */
  url: string
  host: string
  digest: string
}

/** `fileName` names the object, not the file. A picture may be sent along for inspection in place of its name. */
export const uploadSignatures = {
  sign: endpoint<{ body: { fileName: string }; answer: UploadSignature }>('POST', 'zidezeze/oss/sign', 'multipart'),
  signPicture: endpoint<{ body: { file: File }; answer: UploadSignature }>('POST', 'zidezeze/oss/picSign', 'multipart'),
}
