/**
 * Where features join the chat page. These are only the forms: `desk/chatPlaces.ts` fills them, since it may use every
 * room. A place that nobody fills isn't drawn.
 */
import type { ComponentType } from 'react'
import type { AnswerPlaces } from '../answers'
import type { ChatAnswerRecord, Question, RefusalRule } from '../conversation'
import type { ChatPage } from './ChatPage'
import type { ComposerPlaces } from './composer/places'

/** May take a question before it is sent. True: it has, and the chat asks nothing. */
export type TakeQuestion = (question: Question, page: ChatPage) => boolean | Promise<boolean>

export interface ChatPlaces {
  composer?: ComposerPlaces
  answers?: AnswerPlaces
  /** What opens over the page. */
  dialogs?: readonly ComponentType<{ page: ChatPage }>[]
  /** What rooms have against a question. The first sentence is told to the user. */
  refusals?: readonly RefusalRule[]
  /** Under the composer of a new conversation while the reading capability is chosen. */
  readingHistory?: ComponentType
  /** The same while slides are asked for. */
  slideTemplates?: ComponentType
  /** Makes a picture book of answers; told when it is saved. With it, pages of picture books can be chosen. */
  createBook?: (pages: readonly ChatAnswerRecord[], onSaved: () => void) => void
  /** Shows the user's notes. With it, recognised documents can become notes. */
  openNotes?: () => void
  /** Opens an answer in the writing editor. With it, answers show the documents that they made there. */
  openVedrix?: (answer: ChatAnswerRecord) => Promise<void>
  /** Asked before the chat judges the question. */
  writingEditor?: TakeQuestion
}
