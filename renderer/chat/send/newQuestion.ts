import { getDefaultStore } from 'jotai'
import { v1 as uuid } from 'uuid'
import { chatTypeAtom, uploadedNoramalPicFileAtom } from '../../uploads'
import type { ChatQuestionRecord } from '../../conversation'
import { createNewLineStreamState } from '../../conversation'
import type { ReanswerQuestion } from '../../conversation'
import type { ChatPage } from './ChatPage'
import { attachedFiles } from './attachedFiles'
import { buildQuestion } from './questionRecord'

export interface NewQuestion {
  text: string
  quote?: string
  /** Name of the composer's capability; empty for a plain question. */
  functionType?: string
  /** The question is asked again. */
  reanswer?: ReanswerQuestion
  /** Once it is on its way. `createdChatId`: the conversation that was created for it. */
  onSent?: (createdChatId?: number) => void
}

/** A question that is shown but hasn't gone. */
export interface PendingQuestion extends NewQuestion {
  question: ChatQuestionRecord
  /** False: stopped, or something newer took its place. */
  isCurrent: () => boolean
  createdChatId?: number
}

/** Shows the question at once, with an answer that hasn't begun; the caller sends it. */
export function newQuestion(page: ChatPage, asked: NewQuestion): PendingQuestion {
  const isCurrent = page.supersede()
  const { get } = getDefaultStore()
  const question = buildQuestion(asked, {
    id: `${uuid()}temp${page.asked++}`,
    now: Date.now(),
    chatId: page.session.state.chatId,
    files: attachedFiles(get(chatTypeAtom).type),
    pictures: get(uploadedNoramalPicFileAtom),
  })
  const pending = { ...asked, question, isCurrent }
  page.pending = pending
  page.session.update({ live: { request: question, stream: createNewLineStreamState() }, pending: true, error: '' })
  page.tellAnswerState({ loading: true })
  return pending
}
