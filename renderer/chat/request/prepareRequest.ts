/*
 * Turns a pending question into a request that is ready to send. The conversation and the question
 * are first gathered into facts, from which the form and a provisional endpoint are built. Plugins
 * or a document are then attached to the conversation, and for questions that qualify a route is
 * chosen. The route v2 replaces the endpoint and the text, while other questions keep what the
 * form rules decided.
 */
import { getDefaultStore } from 'jotai'
import {
  applyRouteToForm,
  captchaHeaders,
  type ChatState,
  collectAttachmentList,
  createGeneralChatTelemetry,
  firstText,
  flattenNewLineTurns,
  type PendingQuestion,
  type PreparedRequest,
  type Question,
  resolveConversationRoute,
  installPlugins,
  keepDocument,
} from '../../conversation'
import { answerStreams } from '../../../shared/service/answerStreams'
import { isBotWeb, useNormalChatInfoStore } from '../../conversationList'
import { CLIENT_ERROR, ClientError } from '../../shell/api'
import { getDesktopBusinessClientType, getDesktopChatDecision } from '../../shell/statistics'
import { persistedLocale } from '../../shell/texts/locale'
import type { RequestFacts } from './requestFacts'
import { buildRequestForm, type ChatRequest } from './requestForm'

/** Fills the form and decides by which protocol the question goes. Rejects when the host doesn't know this session. */
export async function prepareRequest(state: ChatState, pending: PendingQuestion): Promise<PreparedRequest> {
  const { question, record } = pending
  const clientType = await getDesktopBusinessClientType()
  const facts = factsOf(state, pending, clientType)
  const request = buildRequestForm(record, facts, Date.now())
  // Awaited before a route is chosen: a failed installation rejects here, and no request comes
  // out.
  await installChosenPlugins(question, state.chatId)
  const { form, chatOption, endpoint } = request
  // The rules may have appended this field already; set replaces those entries, so exactly one
  // remains.
  form.set('clientType', clientType)

  // Judged by the endpoint that the rules chose, so it can only be known once the form is built.
  const isResumable = mayChoose(request, record.resFunctionType) && !question.agent && !question.character
  const { route, info, handle } = isResumable ? await chooseRoute(state, pending) : { route: 'legacy' as const }
  form.set('options', JSON.stringify({ chatOption: isResumable ? { ...chatOption, routeVersion: route } : chatOption }))
  if (info)
    applyRouteToForm(
      form,
      route,
      info,
      collectAttachmentList([...(record.chatFileList ?? []), ...(record.imageFileList ?? [])], record),
    )
  // The rules may have left the text out or sent a file name instead, so the message is set anew
  // for this route.
  if (route === 'v2') form.set('text', record.message)
  // a picture that is translated has a field of its own
  else if (record.url && !question.plugins?.translation) form.set('fileUrl', record.url)
  // Appended rather than set, so a category that is already in the form stays beside it.
  if (question.character?.hasVideo) form.append('category', '4')
  return {
    endpoint: route === 'v2' ? answerStreams.ask.path : endpoint,
    form,
    headers: { ...captchaHeaders, ...requestHeaders(clientType) },
    isResumable,
    isReport: question.deepReport !== undefined || question.agent?.channel === 'deep_report',
    ...(isResumable && { telemetry: createGeneralChatTelemetry(route, handle) }),
  }
}

function factsOf(state: ChatState, { question, record, replaced }: PendingQuestion, clientType: string): RequestFacts {
  const { mergedList, turns, trees, chatId } = state
  const { memory, switches, character } = question
  // What the pending question replaces is laid over the state. The ids of former answers are read
  // from this view, whereas isFirst and isWorkflowOpen look at the state as it is now.
  const before = { ...state, ...replaced }
  const stored = before.trees.at(-1)?.historyList ?? []
  // Without the check for undefined, a question that repeats nothing would match the first record
  // without an id. Not found gives -1, and the lookup one place before it then finds no answer.
  const place = before.mergedList.findIndex(({ id }) => id !== undefined && id === question.again?.question.id)
  // A character's greeting is no answer to a question, so its id must not become lastSid or
  // earlierSid.
  const answers = stored.filter(({ sid, chatFrom }) => sid && !(character && chatFrom === 'greet'))
  // only an answer that was given can be given anew
  const isAnswered = Boolean(question.replaces && before.mergedList[place - 1]?.sid)
  // The question is spread first, so that the values worked out here, such as files and again,
  // replace its own.
  return {
    ...question,
    chatId,
    clientType,
    locale: persistedLocale,
    lastSid: firstText(answers.at(-1)?.sid),
    remembers: memory?.remembers ?? false,
    taskMemory: memory?.task ?? {},
    thinksDeeply: switches?.thinksDeeply ?? false,
    searches: switches?.searches ?? false,
    isFirst: mergedList.length + turns.length === 0,
    again: isAnswered ? { isEdited: false } : undefined,
    earlierSid: firstText(answers.at(-2)?.sid),
    files: record.chatFileList,
    isWriting: useNormalChatInfoStore.getState().normalChatInfo.specialType === 1,
    isWorkflowOpen: trees.at(-1)?.historyList.at(-1)?.isWorkflowResp === true,
  }
}

/** Capabilities whose answers may come in the newer protocol. */
const usual = new Set(['', 'answer_question', 'text_translation', 'image_generation'])

function mayChoose({ endpoint }: ChatRequest, capability = ''): boolean {
  if (!usual.has(capability)) return false
  // The first pattern accepts the paths for a new and for another answer. The second path counts
  // only when no capability is set.
  return (
    /zidezeze-chat\/u\/chat_message\/(chat|reAnswer)$/.test(endpoint) ||
    (!capability && endpoint.endsWith('/multi/web/chat'))
  )
}

async function chooseRoute(state: ChatState, { createdChatId }: PendingQuestion) {
  const { chatId, trees, mergedList, turns } = state
  const newLineHistory = flattenNewLineTurns(turns)
  const known = { chatId, newChatId: createdChatId, tree: trees.at(-1), legacyHistory: mergedList, newLineHistory }
  const info = resolveConversationRoute(known)
  // A conversation that already has a route keeps it, and no decision is asked for; the result
  // then has no handle for the telemetry.
  if (info.conversationRoute) return { route: info.conversationRoute, info }
  return { ...(await getDesktopChatDecision(info.chatKey)), info }
}

/** Chosen plugins belong to the conversation before its first question goes, and so does a new document. */
async function installChosenPlugins({ plugins }: Question, chatId: string): Promise<void> {
  // A document with an id is kept and ends the work, even if plugins were chosen too. Otherwise
  // plugins are installed only while the conversation has none enabled.
  const { selected = [], enabled = '', document } = plugins ?? {}
  if (document?.fileId) return keepDocument(document.fileId, chatId)
  if (selected.length === 0 || enabled) return
  if (!(await installPlugins(selected, chatId))) {
    throw new ClientError(CLIENT_ERROR.business, '插件安装失败，请稍后重试！')
  }
}

/** Also for the return to a running answer. */
export const requestHeaders = (clientType: string): Record<string, string> => ({
  Botweb: getDefaultStore().get(isBotWeb) ? '1' : '0',
  'Lang-Code': persistedLocale,
  clientType,
})
