/*
 * Settles the route for a built form, completes the form for that route and starts the answer's
 * stream. A conversation whose records already determine the route keeps it; otherwise the host is
 * asked. Both waits come first and each is followed by a check, so from the second check on
 * everything runs without a break and the page's fields change together. The stream then reports
 * to the page by itself; this function doesn't wait for the answer.
 */
import { getDefaultStore } from 'jotai'
import { answerStreams } from '../../../shared/service/answerStreams'
import { curDialogRound } from '../../conversation'
import { isBotWeb } from '../../conversationList'
import { getDesktopBusinessClientType, getDesktopChatDecision } from '../../shell/statistics'
import { persistedLocale } from '../../shell/texts/locale'
import { collectAttachmentList } from '../../conversation'
import { flattenNewLineTurns } from '../../conversation'
import { useChatStreamPhaseStore } from '../../conversation'
import { applyRouteToForm, createGeneralChatTelemetry, resolveConversationRoute } from '../../conversation'
import type { ChatPage } from './ChatPage'
import { createAnswerStream } from './createAnswerStream'
import { nameConversation } from './createConversation'
import type { PendingQuestion } from './newQuestion'
import type { ChatRequest } from './requestForm'

/** Decides by which protocol the question goes, and sends it. Rejects when the host doesn't know this session. */
export async function sendChatRequest(
  page: ChatPage,
  pending: PendingQuestion,
  { endpoint, form, chatOption }: ChatRequest,
): Promise<void> {
  const { question, isCurrent, createdChatId, onSent } = pending
  const { chatId, trees, mergedList, turns } = page.session.state
  // Taken before the waits and before any answer can add a turn; it decides on naming and on
  // moving the conversation in the list.
  const isFirst = mergedList.length === 0 && turns.length === 0

  const clientType = await getDesktopBusinessClientType()
  if (!isCurrent()) return
  const newLineHistory = flattenNewLineTurns(turns)
  const known = { chatId, newChatId: createdChatId, tree: trees.at(-1), legacyHistory: mergedList, newLineHistory }
  const info = resolveConversationRoute(known)
  const { route, handle } = info.conversationRoute
    ? { route: info.conversationRoute }
    : await getDesktopChatDecision(info.chatKey)
  if (!isCurrent()) return

  // routeVersion is written last, so the route decided here wins over one in chatOption.
  form.set('options', JSON.stringify({ chatOption: { ...chatOption, routeVersion: route } }))
  form.set('clientType', clientType)
  applyRouteToForm(form, route, info, collectAttachmentList(question.chatFileList, question))

  // Cleared only after the last check: a replaced question would otherwise erase the newer one's
  // entry.
  page.pending = undefined
  // Has to be set before createAnswerStream, which takes the page's telemetry once, when it is
  // called.
  page.telemetry = createGeneralChatTelemetry(route, handle)
  page.tellAnswerState({ complete: false })
  useChatStreamPhaseStore.getState().begin(chatId)
  page.stream = createAnswerStream(page, {
    chatId,
    isCurrent,
    headers: requestHeaders(clientType),
    history: newLineHistory,
    onOpen: () => {
      // the conversation moves to the top of the list, or comes into it if it couldn't be loaded before
      const isListed = page.desk.dialogList.some(({ id }) => String(id) === chatId)
      // Opening a conversation sets the round to 0 and sending raises it by one. The first
      // question sent there opens with round 1 and moves the conversation up; the second has round
      // 2, and a listed conversation is taken to be on top already.
      const isOnTop = isListed && getDefaultStore().get(curDialogRound) > 1
      if (!isFirst && !isOnTop) void page.refreshList('topping')
    },
  })
  page.telemetry.accepted()
  // On the v2 route the endpoint chosen by the rules is passed over: questions about files go to
  // the common path too.
  page.stream.start(route === 'v2' ? answerStreams.ask.path : endpoint, form)
  // Not awaited, so a slow renaming holds up neither the answer nor onSent.
  if (isFirst) void nameConversation(page, chatId, question.message)
  onSent?.(createdChatId)
}

/** Also for the return to a running answer. */
export const requestHeaders = (clientType: string): Record<string, string> => ({
  Botweb: getDefaultStore().get(isBotWeb) ? '1' : '0',
  'Lang-Code': persistedLocale,
  clientType,
})
