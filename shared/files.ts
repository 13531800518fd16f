/** Files on their way to the service: their codes and the record that pages and the host's upload window share. */
import type { Id } from './service/endpoint'

/** What a file is used for; travels as `businessType` and is stored with the file. */
export enum CHAT_TYPE {
  MultiDocument = 0,
  LongAudio = 1,
  LongVideo = 2,
  /** Picture to text. */
  OCR = 3,
  Contract = 4,
  /** Research paper. */
  Research = 5,
  ExtraLink = 6,
  /** Picture translation. */
  OCR_TRANS = 7,
  /** Picture to Markdown. */
  OCR_MD = 8,
  DataAnalysis = 9,
  /** Document agent. */
  DocBot = 10,
  LIGHT_APP_OCR = 11,
  IMAGE = 13,
  DOCUMENT = 14,
  DEEP_REPORT = 17,
}

export enum FILE_STATUS {
  /** Waiting. */
  PEDDING = 0,
  /** Uploading, or being processed by the service. */
  UPLOAD = 1,
  SUCCESS = 2,
  FAIL = 3,
  CANCELLED = 4,
}

export interface UploadFileRecord {
  fileUid: string
  fileName: string
  /** For display, "12MB". */
  fileSize: string
  /** 0 to 1. */
  progress: number
  uploadStatus: FILE_STATUS
  /** What the service says about its processing. */
  fileStatus?: FILE_STATUS
  /** The service's id of the file; null until the file is bound. Videos and outside links have a `linkId` instead. */
  fileId: Id | null
  linkId?: Id
  /** Address in the object store; empty until uploaded. */
  fileUrl: string
  /** The upload's own key, sent to the service as `fileBusinessKey`. */
  uuid?: string
  fileBusinessKey?: string
  /** Set on what the host is told. */
  id?: Id
  businessType?: CHAT_TYPE
  /** "IMAGE" is a video, "OCR" a picture. */
  type?: 'DOCUMENT' | 'IMAGE' | 'AUDIO' | 'OCR'
  errorMsg?: string
  uploadAccept?: string | null
  createTime?: string
  fromUploadWindow?: boolean
}
