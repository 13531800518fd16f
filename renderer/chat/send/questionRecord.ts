/*
 * Turns the composer's input, or an earlier question asked again, into the record that the page
 * shows and the request is built from. It reads no atoms or clock: the caller passes those in,
 * which lets tests fix them.
 */
import { collectAttachmentList } from '../../conversation'
import type { ChatFileEntry, ChatQuestionRecord } from '../../conversation'
import { stripTurnIdentity } from '../../conversation'
import type { NewQuestion } from './newQuestion'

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
  // When asked again, the earlier pictures count even if there are none; the composer's are
  // ignored.
  const own = reanswer ? { fileUrl: reanswer.imageUrl, fileList: reanswer.question.imageFileList } : pictures
  const { fileUrl: url } = own
  // The old record is spread first, so the new id, time and chatId win over its own.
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
    ...(url && { type: 1, url, imageFileList: copyOf(own) }),
    mathProcessOpen: false,
  }
}

const copyOf = ({ fileUrl, fileList = [] }: QuestionSurroundings['pictures']): ChatFileEntry[] =>
  collectAttachmentList([{ fileUrl }, ...fileList]).map((picture) => ({ ...picture }))
