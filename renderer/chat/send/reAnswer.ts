import type { ChatQuestionRecord, NewLineTurn } from '../../conversation'
import { buildReanswerQuestion } from '../../conversation'
import { askQuestion } from './askQuestion'
import type { ChatPage } from './ChatPage'

/** Capabilities that the plain chat answers. The usual way of writing is none. */
const plain = new Set(['answer_question', 'text_translation', 'image_generation'])

/** Asks a question again, which gives a new turn. */
export function reAnswer(page: ChatPage, question: ChatQuestionRecord): Promise<void> {
  const reanswer = buildReanswerQuestion(question)
  const { requestFunctionType } = reanswer
  const functionType = plain.has(requestFunctionType) ? requestFunctionType : ''
  return askQuestion(page, { text: question.message, functionType, reanswer })
}

export function retryTurn(page: ChatPage, { key, request, response }: NewLineTurn): void {
  if (!request) return
  // a turn that never reached the service is no part of the conversation: the new one takes its place
  if (!response?.sid) page.session.update(({ turns }) => ({ turns: turns.filter((turn) => turn.key !== key) }))
  void reAnswer(page, request)
}
