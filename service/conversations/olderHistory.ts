import type { HistoryItem } from '../../shared/service/conversations'
import { storedFields } from '../answers/blocks'
import { versionsOf } from './branches'
import type { Topic, Turn } from './store'

/** The questions and answers of a topic that were given in the older protocol, as their own items. */
export const olderHistory = (topic: Topic): HistoryItem[] =>
  topic.turns.filter(({ isOlder }) => isOlder).flatMap((turn) => itemsOf(topic, turn))

function itemsOf(topic: Topic, turn: Turn): HistoryItem[] {
  const { questions, answers } = versionsOf(topic, turn)
  const { message, ...about } = storedFields(turn.steps)
  const common = { chatId: topic.id, protocolType: 0 }
  const answer: HistoryItem = {
    ...common,
    ...about,
    sid: turn.reqId,
    sameId: turn.reqId,
    brotherIds: answers,
    message,
    tts: /[\u4e00-\u9fff]/.test(message) ? 'zh' : 'en',
    createTime: new Date(turn.answeredAt).toISOString(),
    ...(turn.isStopped && { answerType: 3 }),
    ...(turn.feedback && { status: turn.feedback === 'like' ? 1 : 2 }),
  }
  if (turn.isGreeting) return [answer]
  const question: HistoryItem = {
    ...common,
    id: turn.questionId,
    sameReqId: turn.questionId,
    brotherIds: questions,
    message: turn.question,
    chatFileList: turn.files,
    createTime: new Date(turn.askedAt).toISOString(),
    ...(turn.pictures && { type: 1, url: turn.pictures }),
  }
  // what broke off before its first word left nothing to keep
  return message || Object.values(about).some(Boolean) ? [question, { ...answer, reqId: turn.questionId }] : [question]
}
