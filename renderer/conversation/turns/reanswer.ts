import { omit } from 'lodash-es'
import type { ChatQuestionRecord } from '../records'
import { firstText } from '../values'

export interface ReanswerQuestion {
  question: ChatQuestionRecord
  /** The capability with which it was asked. */
  requestFunctionType: string
  /** Picture questions only. */
  imageUrl?: string
}

export const buildReanswerQuestion = (question: ChatQuestionRecord): ReanswerQuestion => ({
  question: { ...question },
  requestFunctionType: firstText(question.resFunctionType),
  ...(question.type === 1 && question.url && { imageUrl: question.url }),
})

const identity = [
  'id',
  'sid',
  'reqId',
  'requestId',
  'sameReqId',
  'sameId',
  'originReqId',
  'branchIndex',
  'branchCount',
  'needDraw',
  'error',
  'answerType',
  'mathProcessOpen',
]

/** A question to be asked again: all but what names the first asking. */
export const stripTurnIdentity = (question: ChatQuestionRecord): ChatQuestionRecord =>
  omit(question, identity) as ChatQuestionRecord
