/** One event of an answer stream; `data` is JSON as a rule. */
export interface NewLineFrame {
  event: string
  data: string
}

export interface NewLineSession {
  /** The same text as `reqId`. */
  sid: string
  reqId: string
  requestId: string
  conversationId: string
  gatewayChatId?: string
  chatType: 'new_line'
}

export interface NewLineToolItem {
  id: string
  name: string
  detail: string
  status: 'running' | 'done' | 'error' | (string & {})
  streaming: boolean
  isError: boolean
  payload: Record<string, unknown>
}

export interface NewLineProcessItem {
  id: string
  type: 'reasoning' | 'status' | 'message' | 'tool'
  /** Absent for tools, which `toolId` names. */
  content?: string
  toolId?: string
}

export interface NewLineError {
  /** "transport_error", "new_line_error", "handoff", "http_error", "history_error" or the server's own code. */
  reason: string
  message: string
  payload: Record<string, unknown>
}

export interface NewLineStreamState {
  mode: 'pending' | 'new_line' | 'legacy'
  session: NewLineSession | null
  tools: NewLineToolItem[]
  /** In order of arrival. */
  processItems: NewLineProcessItem[]
  answer: string
  /** Text of the assistant since the last tool call. */
  pendingAnswer: string
  reasoning: string
  done: boolean
  cancelled: boolean
  donePayload: Record<string, unknown> | null
  error: NewLineError | null
  liveStartedAtMs?: number
  hasTimingFrame?: boolean
  firstFrameAtMs?: number
  lastFrameAtMs?: number
  /** Set on reconnect when the answer belongs to a turn of the history. */
  historyTurnKey?: string
}

export type StreamPhase = 'connecting' | 'reconnecting' | 'streaming' | 'cancelling' | 'detached' | 'terminal'
