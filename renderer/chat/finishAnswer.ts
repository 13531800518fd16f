/** What follows a finished answer of the older protocol. Each part fails for itself: the answer is there already. */
import { getDefaultStore } from 'jotai'
import {
  authorisePlugin,
  type ChatAnswerRecord,
  curDialogRound,
  detectText,
  firstText,
  getAddiction,
  type LegacyAnswer,
} from '../conversation'
import { getBrothers, refreshConversations, refreshMixedConversations, useBotStore } from '../conversationList'
import { popups } from '../shell/popups'
import type { ChatPage } from './ChatPage'
import { awaitCutAnswer } from './history/getHistory'
import { drawHistoryLine } from './newTopic'
import { drawPicture } from './storyPictures'
import { getRecommendQlist } from './widgets/goingOn/recommendQuestions'
import { tellReport } from './widgets/report/tellReport'

const LIMIT_OF_THE_DAY = 20002

export function finishAnswer(page: ChatPage, answer: LegacyAnswer, record: ChatAnswerRecord): void {
  // Starts a step without waiting for it: a rejection is logged under its name and the other steps
  // go on.
  const follow = (what: string, step: Promise<void>): void => {
    step.catch((error: unknown) => console.warn(`After an answer: ${what}`, error))
  }
  if (answer.unauthorised) follow('authorisation', authorisePlugin(answer.unauthorised))
  // Nothing below applies to a refused answer; only the authorisation above is still asked for.
  if (answer.end?.kind === 'refused') return finishRefusal(page, answer)
  // The text is incomplete, so the steps below don't run on it. A forbidden answer goes on
  // instead, because the last line has to close its conversation.
  if (answer.end?.kind === 'broken' && !answer.isForbidden) return follow('the rest', awaitCutAnswer(page))

  follow('versions', addVersions(page, record))
  if (useBotStore.getState().botDetailInfo?.channel === 'pictureBook') follow('picture', drawPicture(page, record))
  follow('notice', showAddiction(page, record))
  if (answer.report) follow('notice of a report', tellReport(record))
  else if (!answer.isStopped && !answer.isForbidden) follow('questions', recommendQuestions(page, record))
  // The newest record comes first in `mergedList`: 0 is the answer, 1 the question it belongs to.
  if (page.session.state.mergedList[1]?.workflowType === 'abort') follow('new topic', drawHistoryLine(page))
  if (answer.isForbidden) closeConversation(page)
}

/**
 * A foreign refusal shows its message and opens a new conversation. Any other closes this one if
 * it is forbidden or carries the key 20002; with a different key nothing happens here.
 */
function finishRefusal(page: ChatPage, { end, isForeign, isForbidden }: LegacyAnswer): void {
  if (isForeign && end?.kind === 'refused') {
    void popups.message.error(end.message)
    page.desk.createNewDialog()
  } else if (isForbidden || (end?.kind === 'refused' && end.key === LIMIT_OF_THE_DAY)) closeConversation(page)
}

/** The service takes no more questions here: lists and page show it. */
function closeConversation(page: ChatPage): void {
  // From now on `handleSendBtnClick` passes a new question on to a new conversation, unless it is
  // asked `again`.
  page.session.update({ enabled: false })
  getDefaultStore().set(curDialogRound, 0)
  // Both loads have started by the time the loop runs; each gets its own catch, so one that fails
  // doesn't keep the other from finishing.
  for (const load of [refreshConversations({ changed: true }), refreshMixedConversations()])
    load.catch((error: unknown) => console.warn('The list was not loaded', error))
}

async function recommendQuestions({ session }: ChatPage, record: ChatAnswerRecord): Promise<void> {
  const question = session.state.mergedList[1]
  if (question?.origin === 'req' && record.sid) await getRecommendQlist(question.message, record)
}

/** Which versions of question and answer there are, and in which language the answer is. */
async function addVersions(page: ChatPage, record: ChatAnswerRecord): Promise<void> {
  const sid = firstText(record.sid)
  if (!sid) return
  // If either request fails, neither result is written and `follow` logs the error.
  const [brothers, detected] = await Promise.all([getBrothers(sid), detectText(record.message)])
  const treeId = page.session.state.trees.at(-1)?.chatId
  // The last id counts as the version shown: [7, 9] gives a count of 2, index 1 and `sameId` '9'.
  // Without ids the count is 0, the index -1 and `sameId` undefined.
  const versionsOf = (ids: unknown[] = []) => {
    const brotherIds = ids.map(String)
    const branchIndex = brotherIds.length - 1
    return { treeId, brotherIds, branchCount: brotherIds.length, branchIndex, sameId: brotherIds[branchIndex] }
  }
  // The answer's versions and language come first, then the versions of its question.
  page.conversation.amend(
    record,
    { ...versionsOf(brothers?.respBrotherIds), tts: detected?.language },
    versionsOf(brothers?.reqBrotherIds),
  )
}

async function showAddiction(page: ChatPage, record: ChatAnswerRecord): Promise<void> {
  if (await getAddiction()) page.conversation.amend(record, { addiction: true })
}
