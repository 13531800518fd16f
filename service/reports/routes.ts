/*
 * Answers questions with a research report, or with a question back, and streams it in the older
 * frame format. A request picks its steps from the wording and from the turn before, begins a run
 * with them and follows that run. A client that comes back can follow the same run while it lasts,
 * and another endpoint lists the conversations where one is still going. The finished texts are
 * published under an address of their own.
 */
import { answers as endpoints } from '../../shared/service/answers'
import { olderAnswerPaths } from '../../shared/service/answerStreams'
import type { AnswerRun } from '../answers/AnswerRun'
import { beginAnswer, follow } from '../answers/begin'
import type { ReportStep } from '../answers/steps'
import { streams } from '../answers/streams'
import { isRunning } from '../conversations/history'
import { conversationNamed, listOf } from '../conversations/routes'
import { turnsOf } from '../conversations/store'
import type { Call } from '../http/Call'
import { EventStream } from '../http/EventStream'
import { answers, type Route } from '../http/routes'
import { longResearch, marketResearch } from './outline'
import { publish, sendReport } from './published'
import { askBack, isReport, limitReached, offerLives, wholeText, writeLife, writeResearch } from './steps'

const LONG = 40
/** What is asked in the conversation next is answered by a report, too. */
const REPORTS = 3
/**
 * Captures two skills and a type of four word characters: “技能是烹饪、修理，性格是INTJ” gives 烹饪, 修理 and
 * INTJ.
 */
const CHOICE = /技能是(.+?)、(.+?)，性格是(\w{4})/

export const reportRoutes: Route[] = [
  {
    method: 'POST',
    path: olderAnswerPaths.report,
    answer: streams((call) => {
      call.requireAccount()
      const conversation = conversationNamed(call, 'chatId')
      const question = call.text('ask') || call.text('text')
      // A conversation with a bot keeps the type that it has.
      if (!conversation.botId) conversation.specialType = REPORTS
      // The steps are chosen before beginAnswer is called, so chooseReport still finds the former
      // turn as the last one.
      const run = beginAnswer(conversation, { question, isOlder: true }, chooseReport(call, question))
      sendReportFrames(call, run)
    }),
  },
  {
    method: 'POST',
    path: olderAnswerPaths.reportAgain,
    answer: streams((call) => {
      // Joins the run of the last turn if it is still going. Otherwise the stream ends at once, so
      // the client isn't left waiting.
      const turn = turnsOf(conversationNamed(call, 'chatId')).at(-1)
      if (turn?.run && isRunning(turn)) sendReportFrames(call, turn.run)
      else new EventStream(call).end()
    }),
  },
  answers(endpoints.unfinishedReports, (call) =>
    listOf(call).flatMap((conversation) => {
      const turn = turnsOf(conversation).at(-1)
      // The last turn counts only while it runs and has a report step among its steps; other
      // running answers aren't listed.
      const isUnfinished = turn?.run && isRunning(turn) && turn.run.steps.some(isReport)
      return isUnfinished ? [{ chatId: conversation.id, ask: turn.question }] : []
    }),
  ),
  { method: 'GET', path: 'reports/:name', answer: sendReport },
]

/** The first answer of a conversation asks back; the next one is the report. */
function chooseReport(call: Call, question: string): ReportStep[] {
  const { origin } = call
  const [, skill1, skill2, mbti] = CHOICE.exec(question) ?? []
  // Only the last turn is looked at. A new conversation has none, which gives an empty list.
  const before = turnsOf(conversationNamed(call, 'chatId')).at(-1)?.steps.filter(isReport) ?? []
  // The type is set only if the whole pattern matched, so both skills are known here as well.
  if (mbti) {
    const offer = before.find(({ frame }) => frame.type === 'deep_report_life')
    // the picker shows what was chosen whenever it is seen again
    if (offer) offer.frame.data = { isLifeChoose: true, skill1, skill2, mbti }
    const story = `# 重新开始的一生\n\n带着**${skill1}**和**${skill2}**，一位 ${mbti} 在海边的小城醒来。\n\n- 二十岁：开了一家只在雨天营业的书店。\n- 三十五岁：学会修所有会响的东西。\n- 六十岁：每天傍晚把灯笼挂到桥头。`
    return writeLife(publish(origin, story))
  }
  if (question.includes('人生重启')) return offerLives()
  if (question.includes('次数用完')) return limitReached()
  // The long version is a new object, so comparing it with marketResearch below tells the two
  // apart.
  const research = question.includes('四十章') ? longResearch(LONG) : marketResearch
  const wasAsked = before.some(({ frame }) => frame.type === 'deep_report_confirm')
  // The work starts if the turn before asked back, or at once for the long version. The text is
  // published first because the steps need its address.
  return wasAsked || research !== marketResearch
    ? writeResearch(research, publish(origin, wholeText(research)))
    : askBack(research)
}

function sendReportFrames(call: Call, run: AnswerRun) {
  const stream = new EventStream(call)
  // Counted from when this stream began to follow, so a client that joins later gets a shorter
  // time than the run took.
  const began = Date.now()
  follow(run, stream, ({ event, data }) => {
    const { type, data: content, code = 0, message = '' } = data
    if (event === 'report') stream.sendText(JSON.stringify({ code, message, type, data: content }))
    // A cancelled run closes with the same frame as a finished one. It alone carries the sid,
    // which is the reqId of the run.
    if (event === 'done' || event === 'cancelled') {
      const consume = Date.now() - began
      stream.sendText(JSON.stringify({ code: 0, message: '', type: 'done', data: { consume }, sid: run.ids.reqId }))
    }
  })
}
