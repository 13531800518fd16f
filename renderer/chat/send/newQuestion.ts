import { getDefaultStore } from 'jotai'
import { v1 as uuid } from 'uuid'
import { chatTypeAtom, uploadedNoramalPicFileAtom } from '../../shell/atoms'
import { collectAttachmentList } from '../attachments'
import type { ChatFileEntry, ChatQuestionRecord } from '../records'
import { createNewLineStreamState } from '../stream'
import { type ReanswerQuestion, stripTurnIdentity } from '../turns'
import type { ChatPage } from './ChatPage'
import { attachedFiles } from './attachedFiles'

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

interface QuestionSurroundings {
  id: string
  now: number
  chatId: string
  files: ChatFileEntry[]
  pictures: { fileUrl?: string; fileList?: ChatFileEntry[] }
}

export function buildQuestion(asked: NewQuestion, surroundings: QuestionSurroundings): ChatQuestionRecord {
  const { text, quote = '', functionType = '', reanswer } = asked
  const { id, now, chatId, files, pictures } = surroundings
  const url = reanswer ? reanswer.imageUrl : pictures.fileUrl
  return {
    ...(reanswer && stripTurnIdentity(reanswer.question)),
    message: functionType === 'ai_search_deep' ? `深度搜索：${text}` : text,
    origin: 'req',
    conversationOrder: now,
    id,
    chatId,
    chatFileList: reanswer?.question.chatFileList ?? files,
    quote: reanswer ? reanswer.question.quote : quote,
    resFunctionType: functionType,
    workflowType: '',
    protocolType: 0,
    ...(url && { type: 1, url, imageFileList: picturesAt(url, pictures) }),
    mathProcessOpen: false,
  }
}

const picturesAt = (url: string, pictures: object): ChatFileEntry[] =>
  collectAttachmentList([{ fileUrl: url }], pictures).map((picture) => ({ ...picture }))
