import type { DeepReportFrameSet, DeepReportLiveContent, MathThinkInfo, MemoryInfo } from '../../markdown'
import type { transformMultiModal } from '../answerBlocks'
import type { Fields } from '../values'
import type { AllToolGroup } from './fences'
import type { ThinkPeriod } from './thinkPeriods'

/** An answer of the older protocol, as far as it has come. */
export interface LegacyAnswer {
  text: string
  tools: AllToolGroup[]
  /** Blocks that name sources, as they came. */
  traces: string[]
  /** A block of links to other features. */
  temporaryJump: string
  media: ReturnType<typeof transformMultiModal>
  /** The sound of a spoken answer, a character a byte; null for a written one. */
  audio: string | null
  /** Memories that it used or made. */
  memory: MemoryInfo | null
  /** Of the mathematical model. */
  thinking: MathThinkInfo | null
  /** Steps of deep thinking. */
  periods: ThinkPeriod[]
  /** What the service does before it answers; `status` is the index of the running step. */
  steps: Fields | null
  /** Per cent of a long answer. */
  progress: number | null
  /** Of a report that the answer leads to. */
  reportButton: Fields | null
  /** What the service recommends along with it: its title, and where it leads. */
  guide: Fields | null
  /** An agent's step: what it asks of the user. */
  workflowOperation: Fields | null
  workflowEvent: { type: 'direct' | 'option'; content?: unknown; option?: unknown; message: string } | null
  traceId: string
  /** It is about a recognised document. */
  isDocument: boolean
  /** A deep report, whose frames are records instead of text. */
  report: { live: Partial<DeepReportLiveContent>; frames: Partial<DeepReportFrameSet>; type: string } | null
  /** Of a failed plugin run. */
  logId: string
  /** The text is complete; the answer's id follows. */
  hasEnded: boolean
  /** Begins with its mark and comes in pieces. */
  refusal: string
  /** A plugin that the user has to authorise first. */
  unauthorised: string
  /** The conversation takes no more questions. */
  isForbidden: boolean
  /** The conversation is somebody else's. */
  isForeign: boolean
  end: LegacyEnd | null
  /** By the user. */
  isStopped: boolean
}

/** `key` 20002: the conversation takes no more questions. "broken": the connection ended before the answer. */
export type LegacyEnd =
  | { kind: 'answered'; sid: string }
  | { kind: 'refused'; key: number; message: string }
  | { kind: 'broken' }

export const createLegacyAnswer = ({ isReport = false } = {}): LegacyAnswer => ({
  text: '',
  tools: [],
  traces: [],
  temporaryJump: '',
  media: null,
  audio: null,
  memory: null,
  thinking: null,
  periods: [],
  steps: null,
  progress: null,
  reportButton: null,
  guide: null,
  workflowOperation: null,
  workflowEvent: null,
  traceId: '',
  isDocument: false,
  report: isReport ? { live: {}, frames: {}, type: '' } : null,
  logId: '',
  hasEnded: false,
  refusal: '',
  unauthorised: '',
  isForbidden: false,
  isForeign: false,
  end: null,
  isStopped: false,
})
