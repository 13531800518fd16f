/** What a question may be about beside its text: whose conversation it is in, and what plugins and capabilities add. */
import type { CHAT_TYPE } from '../../../shared/files'
import type { Id } from '../../../shared/service/endpoint'

export interface QuestionContext {
  /** The kind of files that the conversation is about. */
  fileKind?: CHAT_TYPE | null
  agent?: AgentFacts
  character?: CharacterFacts
  /** The answer of a normal chat that led to the agent. */
  jump?: { sid: string }
  plugins?: QuestionPlugins
  /** The template of the slides that are asked for; 0: none. */
  slideTemplate?: Id
  writing?: WritingFacts
  /** A form with which the writing editor opens in place of an answer. */
  writingForm?: Record<string, unknown>
  /** The kind of deep report that is asked for; "v2" is the usual one. */
  deepReport?: string
  /** What an answer that goes step by step is to do next. */
  workflowOperation?: 'ignore' | 'abort' | 'resume'
  /** The web page beside which it was asked. */
  pageAddress?: string
}

/** What was chosen for one question alone. The service doesn't store it, but needs it when that is asked again. */
export interface AskedWith
  extends
    Pick<QuestionContext, 'slideTemplate' | 'writing' | 'deepReport' | 'workflowOperation' | 'pageAddress'>,
    Pick<AgentFacts, 'personId'> {
  conversationName?: string
}

export interface AgentFacts {
  id: Id
  channel: string
  /** From 2 on an agent's answers are workflows. */
  version: number
  /** How long it may think. */
  thinkMode?: 'auto' | 'deep_think' | 'fast_think'
  /** Chosen for the agent. */
  fileId?: Id
  personId?: Id
  /** Of a picture book. */
  roles?: string[]
}

export interface CharacterFacts {
  id: Id
  /** The character speaks first. */
  isGreeting?: boolean
  /** It answers with films. */
  hasVideo?: boolean
}

export interface WritingFacts {
  kind: 'common' | 'xhs' | (string & {})
  expectWordType?: string
  category?: string
  categoryCode?: string
  style?: string
}

/** What the chat plugins add, as it was when the question was made. */
export interface QuestionPlugins {
  /** Chosen in the composer. */
  selected: Id[]
  /** Those of the conversation, joined by ",". */
  enabled: string
  /** The file that the file plugin talks about; with its id where it is new to the conversation. */
  document?: { fileName: string; fileId?: Id }
  email?: { textExpected: string; textReference: string }
  interview?: { fileUrl: string; fileName: string; roleType: number }
  article?: { title: string; content: string; fileId: Id; category: string; style: string; expectWordNum: number }
  translation?: { type: string; content: string; imgUrl: string; from?: string; to?: string }
}
