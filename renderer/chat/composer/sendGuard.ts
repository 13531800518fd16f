import { FILE_STATUS, type UploadFileRecord } from '../../../shared/files'

export interface SendFacts {
  /** The conversation takes questions. */
  isEnabled: boolean
  isAnswering: boolean
  capability: { buttonsName: string; buttonsType: number }
  /** In the text area, and as everybody else knows it. */
  text: string
  question: string
  hasPictures: boolean
  firstFileName: string
  isUploading: boolean
  /** An upload has. */
  hasFailed: boolean
  /** Everything that the capability's prompt needs has been chosen. */
  hasTaskValues: boolean
  isMatchingWriting: boolean
  isSlideTab: boolean
  hasSlideTemplate: boolean
  agentChannel: string
}

export type Refusal =
  | 'slidesAsReference'
  | 'matchingWriting'
  | 'uploading'
  | 'empty'
  | 'missingValues'
  | 'failedUpload'
  | 'noSlideTemplate'

/** "recover": the question belongs into a new conversation. "wait": an answer runs, which the user sees. */
export function judgeSend(facts: SendFacts): 'send' | 'recover' | 'wait' | Refusal {
  const { buttonsName, buttonsType } = facts.capability
  const makesSlides = buttonsName === 'ppt_generation'
  const isBlank = !facts.text.trim() && !facts.question.trim() && !facts.hasPictures

  if (!facts.isEnabled) return 'recover'
  if (makesSlides && /pptx?$/.test(facts.firstFileName)) return 'slidesAsReference'
  if (facts.isMatchingWriting) return 'matchingWriting'
  if (facts.isAnswering) return 'wait'
  if (facts.isUploading) return 'uploading'
  if (buttonsType !== 0 && isBlank && !facts.isSlideTab) return 'empty'
  if (buttonsType !== 0 && !facts.hasTaskValues) return 'missingValues'
  if (facts.hasFailed) return 'failedUpload'
  if (makesSlides && !facts.isSlideTab && !facts.hasSlideTemplate && facts.agentChannel !== 'palloraBot')
    return 'noSlideTemplate'
  return 'send'
}

const ended = new Set([FILE_STATUS.SUCCESS, FILE_STATUS.FAIL])

export function uploadState(files: Pick<UploadFileRecord, 'uploadStatus' | 'fileStatus'>[]) {
  return {
    isUploading: files.some(({ uploadStatus, fileStatus }) => {
      const status = uploadStatus ?? fileStatus
      return status === undefined || !ended.has(status)
    }),
    hasFailed: files.some((file) => file.uploadStatus === FILE_STATUS.FAIL || file.fileStatus === FILE_STATUS.FAIL),
  }
}
