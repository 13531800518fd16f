import type { HistoryItem } from '../../shared/service/conversations'
import { storedFields } from '../answers/blocks'
import { isReport, storedReport } from '../reports/steps'
import { versionsOf } from './branches'
import type { Topic, Turn } from './store'

/** The questions and answers of a topic that were given in the older protocol, as their own items. */
export const olderHistory = (topic: Topic, origin: string): HistoryItem[] =>
  topic.turns.filter(({ isOlder }) => isOlder).flatMap((turn) => itemsOf(topic, turn, origin))

function itemsOf(topic: Topic, turn: Turn, origin: string): HistoryItem[] {
  const { questions, answers } = versionsOf(topic, turn)
  const report = turn.steps.filter(isReport).map(({ frame }) => frame)
  const { message, ...about } =
    report.length > 0
      ? { message: storedReport(report, turn.answeredAt - turn.askedAt) }
      : storedFields(turn.steps, origin)
  const common = { chatId: topic.id, protocolType: report.length > 0 ? 1 : 0 }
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
