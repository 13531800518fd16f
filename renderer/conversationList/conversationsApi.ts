import { answers } from '../../shared/service/answers'
import { characters } from '../../shared/service/characters'
import { conversations, type QuickPromptInfo } from '../../shared/service/conversations'
import type { BodyOf, Id } from '../../shared/service/endpoint'
import { taskAssistant } from '../../shared/service/taskAssistant'
import { call } from '../shell/api/call'
import { persistedLocale } from '../shell/texts/locale'

/** @param start `botId` only for a conversation with an agent */
export const createChatList = (start: { botId?: Id }) =>
  call(conversations.create, {
    body: { ...start, showType: persistedLocale === 'en' ? '2' : undefined },
    mustAnswer: true,
  })

/** @param chatType 1: general conversations */
export const getChatListV2 = (chatType = 1) => call(conversations.list, { body: { chatType } })

/** Conversations with agents and AI characters. */
export const getMixedChatList = () => call(conversations.mixedList)

/** @param body `autoRename`: the name is taken from the first question */
export const renameChatListV2 = (body: BodyOf<typeof conversations.rename>) => call(conversations.rename, { body })

export const renameChatList = (body: BodyOf<typeof conversations.renameFromPlugin>) =>
  call(conversations.renameFromPlugin, { body })

/** For conversations with agents and AI characters. */
export const deleteChatList = (chatListId: Id) => call(conversations.remove, { body: { chatListId } })

/** For general conversations. */
export const batchDeleteDialog = (chatListIds: Id[]) => call(conversations.removeMany, { body: { chatListIds } })

/** Begins a new topic in the conversation. */
export const restartDialog = (chatId: Id) => call(conversations.restart, { body: { chatId } })

/** Which of the service's own features answers in the conversation. */
export const setServiceType = (body: BodyOf<typeof conversations.setServiceType>) =>
  call(conversations.setServiceType, { body })

export const getChatHistoryTreeList = (id: Id) => call(conversations.history, { path: { id } })

export const getHistoryTree = (body: { type: number; id: Id }) => call(conversations.historyTree, { body })

export const getBrothers = (sid: string) => call(conversations.brothers, { body: { sid } })

/** @param fd the request identifier of the running answer */
export const stopChat = (body: { fd: string; chatId: Id }) => call(conversations.stop, { body })

export const saveQuickPromptInfo = (body: QuickPromptInfo) => call(conversations.saveStart, { body })

/** What `saveQuickPromptInfo` stored for the conversation. */
export const queryQuickPromptInfo = (chatId: Id) => call(conversations.readStart, { query: { chatId } })

interface Origin {
  normalSid?: string
  normalReqId?: string
}
function originQuery({ normalSid, normalReqId }: Origin) {
  if (normalSid) return { normalSid }
  return normalReqId ? { normalReqId } : undefined
}

/** The general chat that led to a conversation with a recommended agent. Without an origin nothing is asked. */
export async function getOriginDialog(origin: Origin) {
  const query = originQuery(origin)
  return query && call(conversations.originHistory, { query })
}

/** The general conversation to return to. */
export async function getNormalChatInfo(origin: Origin) {
  const query = originQuery(origin)
  return query && call(conversations.originChat, { query })
}

/** Resolves the share key of single answers. */
export const shareQa = (reqList: Id[]) => call(conversations.shareAnswers, { body: { reqList } })

export const generateConversationShareUrl = (body: BodyOf<typeof conversations.shareRounds>) =>
  call(conversations.shareRounds, { body })

export const getTaskAssistantConversationMessages = (chatId: Id, signal?: AbortSignal) =>
  call(taskAssistant.messages, { query: { chatId }, signal })

export const cancelTaskAssistantConversation = (chatId: Id) => call(taskAssistant.cancel, { body: { chatId } })

export const createPersonalityChat = (body: BodyOf<typeof characters.add>) =>
  call(characters.add, { body, mustAnswer: true })

/** @param key from a link that another user shared */
export const createAiFriendByKey = (key: string) => call(characters.addShared, { body: { key }, mustAnswer: true })

/** Research reports that are still being written. */
export const getDeepReportRecover = () => call(answers.unfinishedReports)
