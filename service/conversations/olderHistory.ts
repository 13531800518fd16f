/*
 * Turns the older-protocol turns of one topic into the flat list of items that a history consists
 * of. `olderHistory` walks the shown branch and skips the other turns; `itemsOf` makes up to two
 * items for a turn, the question first, then its answer. The version lists come from one lookup
 * made for the whole topic.
 */
import type { HistoryItem } from '../../shared/service/conversations'
import { storedFields } from '../answers/blocks'
import { isReport, storedReport } from '../reports/steps'
import { findVersions, type Versions } from './branches'
import type { Topic, Turn } from './store'

/** The questions and answers of a topic that were given in the older protocol, as their own items. */
export function olderHistory(topic: Topic, origin: string): HistoryItem[] {
  const versionsOf = findVersions(topic)
  return topic.turns.flatMap((turn) => (turn.isOlder ? itemsOf(topic.id, turn, versionsOf(turn), origin) : []))
}

function itemsOf(chatId: number, turn: Turn, { questions, answers }: Versions, origin: string): HistoryItem[] {
  // One report step decides the form: the message then comes from the report frames and the time
  // the answer took, and `about` stays empty.
  const report = turn.steps.filter(isReport).map(({ frame }) => frame)
  const { message, ...about } =
    report.length > 0
      ? { message: storedReport(report, turn.answeredAt - turn.askedAt) }
      : storedFields(turn.steps, origin)
  const common = { chatId, protocolType: report.length > 0 ? 1 : 0 }
  // Later spreads win: a film's `message` replaces the one above, and a drawing's `type` and `url`
  // replace those of a film.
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
    ...(turn.document && { extension: [{ application: 'vedrix', data: [turn.document] }] }),
    ...turn.film,
    ...(turn.drawing && { type: 'picture', url: turn.drawing }),
    ...(turn.feedback && { status: turn.feedback === 'like' ? 1 : 2 }),
  }
  // A greeting has no question, so the `reqId` link that is added below would point nowhere.
  if (turn.isGreeting) return [answer]
  const question: HistoryItem = {
    ...common,
    id: turn.questionId,
    sameReqId: turn.questionId,
    brotherIds: questions,
    message: turn.question,
    chatFileList: turn.files,
    createTime: new Date(turn.askedAt).toISOString(),
    ...(turn.originId && { jumpNormalReqId: turn.originId }),
    ...(turn.article && { ocrResult: turn.article }),
    ...(turn.pictures && { type: 1, url: turn.pictures }),
  }
  // what broke off before its first word left nothing to keep
  return message || turn.film || Object.values(about).some(Boolean)
    ? [question, { ...answer, reqId: turn.questionId }]
    : [question]
}
