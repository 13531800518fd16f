import { handleJsonAnswer } from '../markdown'
import { isMediaAnswer } from './mediaAnswer'
import type { ChatAnswerRecord, ChatQuestionRecord, ChatRecord } from './records'

/** What there is to read in an answer. Some hold data for programs in place of a text. */
export function answerText(answer: ChatAnswerRecord): string {
  const { message, protocolType } = answer
  if (isMediaAnswer(answer)) return ''
  // a finished report is stored as a list of records; while it runs, its text is there
  if (protocolType !== 1 || !message.startsWith('[')) return message
  const { itemAnswerMsg, drAnswerConfirm } = handleJsonAnswer(message)
  return itemAnswerMsg || drAnswerConfirm
}

/** What there is to read in a question or an answer. */
export const textOfRecord = (record: ChatRecord): string =>
  record.origin === 'resp' ? answerText(record) : record.message

/** A question as it is shown. */
export const questionText = ({ message, resFunctionType }: ChatQuestionRecord): string =>
  resFunctionType === 'ai_search_deep' && message ? `深度搜索：${message}` : message
