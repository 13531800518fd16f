import { FILE_STATUS, type UploadFileRecord } from '../../../shared/files'

export interface SendFacts {
  /** The conversation takes questions. */
  isEnabled: boolean
  isAnswering: boolean
  capability: { buttonsName: string; buttonsType: number }
  text: string
  hasPictures: boolean
  isUploading: boolean
  /** An upload has. */
  hasFailed: boolean
  /** Everything that the capability's prompt needs has been chosen. */
  hasTaskValues: boolean
  isMatchingWriting: boolean
}

export type Refusal = 'matchingWriting' | 'uploading' | 'empty' | 'missingValues' | 'failedUpload'

/** "recover": the question belongs into a new conversation. "wait": an answer runs, which the user sees. */
export function judgeSend(facts: SendFacts): 'send' | 'recover' | 'wait' | Refusal {
  const { buttonsType } = facts.capability
  const isBlank = !facts.text.trim() && !facts.hasPictures

  if (!facts.isEnabled) return 'recover'
  if (facts.isMatchingWriting) return 'matchingWriting'
  if (facts.isAnswering) return 'wait'
  if (facts.isUploading) return 'uploading'
  if (buttonsType !== 0 && isBlank) return 'empty'
  if (buttonsType !== 0 && !facts.hasTaskValues) return 'missingValues'
  if (facts.hasFailed) return 'failedUpload'
  return 'send'
}

const ended = new Set([FILE_STATUS.SUCCESS, FILE_STATUS.FAIL])

export function uploadState(files: readonly Pick<UploadFileRecord, 'uploadStatus' | 'fileStatus'>[]) {
  return {
    isUploading: files.some(({ uploadStatus, fileStatus }) => {
      const status = uploadStatus ?? fileStatus
      return status === undefined || !ended.has(status)
    }),
    hasFailed: files.some((file) => file.uploadStatus === FILE_STATUS.FAIL || file.fileStatus === FILE_STATUS.FAIL),
  }
}
