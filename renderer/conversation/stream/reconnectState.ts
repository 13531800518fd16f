import type { NewLineAttachmentProps } from '../attachments'
import type { ChatFileEntry } from '../records'

/** What one connection knows about the answer that it returned to. */
export interface StreamReconnectState {
  /** The service has said which answer it is; nothing is applied before. */
  recovered: boolean
  reqId: string
  /** Names the answer when it is cancelled. */
  requestId: string
  conversationId: string
  question: string
  /** Number of the last frame applied: what isn't above it came before. */
  lastSequence: number
  responseStartedAtMs?: number
  attachmentProps?: Omit<NewLineAttachmentProps, 'type'> & { type?: number; imageFileList?: ChatFileEntry[] }
}

export const createReconnectState = (): StreamReconnectState => ({
  recovered: false,
  reqId: '',
  requestId: '',
  conversationId: '',
  question: '',
  lastSequence: -1,
})

/** A connection was refused. */
export class StreamHttpError extends Error {
  override name = 'StreamHttpError'
  constructor(readonly status: number) {
    super(`请求失败 (${status})`)
  }
}
