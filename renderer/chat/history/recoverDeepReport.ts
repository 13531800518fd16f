import { olderAnswerPaths } from '../../../shared/service/answerStreams'
import { firstText, isBusy } from '../../conversation'
import { getDeepReportRecover, isBotMode, useNormalChatInfoStore } from '../../conversationList'
import { getDefaultStore } from 'jotai'
import { getDesktopBusinessClientType } from '../../shell/statistics'
import type { ChatPage } from '../ChatPage'
import { requestHeaders } from '../request/prepareRequest'

const REPORT_CHAT = 3

/** A deep report takes long, and goes on while the user is elsewhere: the conversation takes it up again. False: there is none. */
export async function recoverDeepReport(
  { session, conversation }: ChatPage,
  reload: () => Promise<boolean>,
): Promise<boolean> {
  const { chatId } = session.state
  const { specialType } = useNormalChatInfoStore.getState().normalChatInfo
  if (!getDefaultStore().get(isBotMode) && specialType !== REPORT_CHAT) return false
  const unfinished = (await getDeepReportRecover()) ?? []
  const report = unfinished.find((one) => String(one.chatId) === chatId)
  const clientType = await getDesktopBusinessClientType()
  // what was asked meanwhile may be that report
  if (!report || chatId !== session.state.chatId || isBusy(session.state)) return false
  const form = new FormData()
  form.append('chatId', chatId)
  form.append('fd', String(Date.now()).slice(-6))
  const request = {
    endpoint: olderAnswerPaths.reportAgain,
    form,
    headers: requestHeaders(clientType),
    isResumable: false,
    isReport: true,
  }
  conversation.resume(firstText(report.ask), request, reload)
  return true
}
