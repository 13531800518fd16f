import { buildReanswerQuestion, type ChatQuestionRecord, type NewLineTurn } from '../conversation'
import type { ChatPage } from './ChatPage'
import { gatherSettings } from './composer/gatherQuestion'

/** Capabilities that the plain chat answers. The usual way of writing is none. */
const plain = new Set(['answer_question', 'text_translation', 'image_generation'])

/** Asks a question again, which gives a new turn. */
export function reAnswer(page: ChatPage, question: ChatQuestionRecord, replaces = false): void {
  const again = buildReanswerQuestion(question)
  const { requestFunctionType } = again
  const capability = plain.has(requestFunctionType) ? requestFunctionType : ''
  page.ask({ ...gatherSettings(), text: question.message, capability, again, replaces })
}

/** A turn that never reached the service is no part of the conversation: the new one takes its place. */
export function retryTurn(page: ChatPage, { request, response }: NewLineTurn): void {
  if (request) reAnswer(page, request, !response?.sid)
}
