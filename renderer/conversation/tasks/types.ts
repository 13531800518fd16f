/** What a task's conversation is made of: messages, the files it produced, what its tool calls did. */
import type { Fields } from '../values'

/** A skill or a connector chosen for a message. */
export interface SkillSelection {
  /** Its key, unique within a message. */
  name: string
  displayname?: string
  /** "skill", "mcp" (a connector) or empty. */
  type?: string
  icon?: string
}

export type { TaskAttachment } from '../../../shared/service/taskAssistant'

/** A file that a task produced, as the service sends it: its fields go by two or three names (`files/`). */
export type TaskArtifact = Fields

export interface TaskTool {
  phase: 'start' | 'result'
  toolName?: string
  toolCallId?: string
  toolCalls?: unknown[]
  isError?: boolean
  raw?: unknown
}

/** Times in milliseconds. */
export interface TurnTiming {
  /** Something of the answer has arrived. */
  hasSseFrame?: boolean
  startAtMs?: number
  firstFrameAtMs?: number
  lastFrameAtMs?: number
  elapsedMs?: number
}

export interface TaskMessageMetadata extends TurnTiming {
  /** The service's id of the message. */
  sourceMessageId?: string
  /** The service's id of the turn that a question began. */
  turnId?: unknown
  session_id?: string
  sessionId?: string
  stage_intro?: unknown
  stage_intro_message_id?: unknown
  stageIntroSequence?: number
  reconnectSourceMessageId?: string
  /** The message came with the conversation's history. */
  historyHydrated?: boolean
  reasoningAfterContent?: boolean
  toolInput?: unknown
  toolOutput?: unknown
  toolArtifacts?: unknown[]
  finishReason?: unknown
  messageType?: unknown
  /** All files of a finished task, kept at its last answer. */
  taskHelperConversationArtifacts?: TaskArtifact[]
  [key: string]: unknown
}

export interface TaskHelperMessage {
  /** Unique in its list. */
  id: string
  role: 'user' | 'assistant' | 'tool' | 'status'
  /** Question, answer, or what a tool was given or gave. */
  content: string
  reasoning?: string
  skills?: SkillSelection[]
  attachments?: unknown[]
  artifacts?: TaskArtifact[]
  toolArtifacts?: unknown[]
  /** More is coming. */
  streaming?: boolean
  error?: boolean
  /** Of status messages, which follow their question and tell how its turn goes. */
  status?: 'running' | 'done' | 'aborted'
  tool?: TaskTool
  metadata?: TaskMessageMetadata
}

/** A question with all that came of it. */
export interface TaskTurn {
  key: string
  user?: TaskHelperMessage
  status?: TaskHelperMessage
  body: TaskHelperMessage[]
}
