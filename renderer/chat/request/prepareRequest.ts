import { getDefaultStore } from 'jotai'
import { answerStreams } from '../../../shared/service/answerStreams'
import {
  applyRouteToForm,
  type ChatState,
  collectAttachmentList,
  createGeneralChatTelemetry,
  flattenNewLineTurns,
  type PendingQuestion,
  type PreparedRequest,
  resolveConversationRoute,
} from '../../conversation'
import { isBotWeb } from '../../conversationList'
import { getDesktopBusinessClientType, getDesktopChatDecision } from '../../shell/statistics'
import { persistedLocale } from '../../shell/texts/locale'
import { buildRequestForm } from './requestForm'

/** Fills the form and decides by which protocol the question goes. Rejects when the host doesn't know this session. */
export async function prepareRequest(state: ChatState, pending: PendingQuestion): Promise<PreparedRequest> {
  const { question, record, createdChatId } = pending
  const { chatId, trees, mergedList, turns } = state
  const lastSid = trees.at(-1)?.historyList.findLast(({ sid }) => sid)?.sid
  const { endpoint, form, chatOption } = buildRequestForm(
    record,
    {
      chatId,
      lastSid: typeof lastSid === 'string' ? lastSid : '',
      chatType: question.fileKind ?? null,
      remembers: question.memory?.remembers ?? false,
      taskMemory: question.memory?.task ?? {},
      thinksDeeply: question.switches?.thinksDeeply ?? false,
      searches: question.switches?.searches ?? false,
    },
    Date.now(),
  )

  const clientType = await getDesktopBusinessClientType()
  const newLineHistory = flattenNewLineTurns(turns)
  const known = { chatId, newChatId: createdChatId, tree: trees.at(-1), legacyHistory: mergedList, newLineHistory }
  const info = resolveConversationRoute(known)
  const { route, handle } = info.conversationRoute
    ? { route: info.conversationRoute, handle: undefined }
    : await getDesktopChatDecision(info.chatKey)

  form.set('options', JSON.stringify({ chatOption: { ...chatOption, routeVersion: route } }))
  form.set('clientType', clientType)
  applyRouteToForm(form, route, info, collectAttachmentList(record.chatFileList, record))
  return {
    endpoint: route === 'v2' ? answerStreams.ask.path : endpoint,
    form,
    headers: requestHeaders(clientType),
    isResumable: true,
    telemetry: createGeneralChatTelemetry(route, handle),
  }
}

/** Also for the return to a running answer. */
export const requestHeaders = (clientType: string): Record<string, string> => ({
  Botweb: getDefaultStore().get(isBotWeb) ? '1' : '0',
  'Lang-Code': persistedLocale,
  clientType,
})
