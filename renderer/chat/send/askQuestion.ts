/*
 * Shows the question first, then waits for a device token and, where needed, a new conversation,
 * and only after both builds the form and sends it. The session supplies the conversation's facts,
 * the atoms the composer's switches. A question that was stopped or replaced ends without a word;
 * any other failure takes it off the page and tells the user why.
 */
import { getDefaultStore } from 'jotai'
import { chatTypeAtom } from '../../uploads'
import {
  chatWithDeepThinkAtom,
  chatWithSearchAtom,
  chatWithTaskMemoryAtom,
  openMemoryChatAtom,
} from '../../conversation'
import { ClientError, failureText, isCancelled } from '../../shell/api'
import { popups } from '../../shell/popups'
import { firstText } from '../../conversation'
import type { ChatPage } from './ChatPage'
import { createConversation } from './createConversation'
import { getDeviceToken } from './deviceGuard'
import { type NewQuestion, newQuestion, type PendingQuestion } from './newQuestion'
import { buildRequestForm, type ChatRequest } from './requestForm'
import { sendChatRequest } from './sendChatRequest'
import { withdrawQuestion } from './withdrawQuestion'

const { get } = getDefaultStore()

/** From an accepted question to its answer. One that can't go returns to the composer. */
export async function askQuestion(page: ChatPage, asked: NewQuestion): Promise<void> {
  const pending = newQuestion(page, asked)
  try {
    const [token] = await Promise.all([getDeviceToken(), createConversation(page, pending)])
    if (!pending.isCurrent()) return
    // Built only after the wait, because createConversation writes the new chatId and its tree
    // into the session state that is read here.
    const request = buildChatRequest(page, pending)
    request.form.set('GtToken', token)
    await sendChatRequest(page, pending, request)
  } catch (error) {
    // withdrawQuestion gets only the page, so the late failure of a replaced question has to end
    // before it.
    if (!pending.isCurrent()) return
    withdrawQuestion(page)
    // the host's refusals are plain errors with a text for the user
    const isOfService = error instanceof ClientError || isCancelled(error)
    const text = isOfService ? failureText(error, '创建失败，请稍后重试') : (error as Error).message
    if (text) void popups.message.error(text)
  }
}

function buildChatRequest(page: ChatPage, { question }: PendingQuestion): ChatRequest {
  const { chatId, trees } = page.session.state
  return buildRequestForm(
    question,
    {
      chatId,
      lastSid: firstText(trees.at(-1)?.historyList.at(-1)?.sid),
      chatType: get(chatTypeAtom).type,
      remembers: get(openMemoryChatAtom),
      taskMemory: get(chatWithTaskMemoryAtom) ?? {},
      thinksDeeply: Boolean(get(chatWithDeepThinkAtom)),
      searches: get(chatWithSearchAtom),
    },
    Date.now(),
  )
}
