/*
 * Works out which conversation a question belongs to and which protocol it has to use, then writes
 * the outcome into the form to be sent. `resolveConversationRoute` judges by the records at hand,
 * and its `RouteInfo` is handed to `applyRouteToForm`. The route is given there separately,
 * because the resolved one may be absent.
 */
import { type AttachmentEntry, collectAttachmentList } from '../attachments'
import type { ChatRecord, DialogTreeItem } from '../records'
import { firstText } from '../values'

/** The protocol that answers: v2 is the one of turns, legacy the older one. */
export type ConversationRoute = 'v2' | 'legacy'

export interface RouteInfo {
  /** The conversation to ask the host about. */
  chatKey: string
  isFirstChat: boolean
  /** Absent when the host has to decide. */
  conversationRoute?: ConversationRoute
}

interface Conversation {
  chatId: string | number
  newChatId?: string | number
  /** The newest topic. */
  tree?: DialogTreeItem
  legacyHistory?: ChatRecord[]
  newLineHistory?: ChatRecord[]
}

/** A conversation goes on in the protocol in which it began. */
export function resolveConversationRoute(conversation: Conversation): RouteInfo {
  const { chatId, newChatId, tree, legacyHistory = [], newLineHistory = [] } = conversation
  const created = firstText(newChatId)
  // An id that is neither the open conversation nor the newest topic counts as just created, so
  // the histories aren't looked at.
  if (created && created !== String(chatId) && created !== firstText(tree?.chatId))
    return { chatKey: created, isFirstChat: true }

  const chatKey = firstText(tree?.chatId, newChatId, chatId)
  // With a tree, only records of its topic count: one with `treeId` 7 is dropped under topic 9 and
  // can't bind the new topic to its protocol.
  const belongs = (record: ChatRecord) => !tree || firstText(record.treeId, record.chatId) === chatKey
  const records = [...(tree?.historyList ?? []), ...[...legacyHistory, ...newLineHistory].filter(belongs)]
  // Has to come before the look at `sid`, since a record may carry both marks.
  if (hasTurns(tree) || records.some(({ newLineData }) => Boolean(newLineData)))
    return { chatKey, isFirstChat: false, conversationRoute: 'v2' }
  if (records.some(({ sid }) => Boolean(sid))) return { chatKey, isFirstChat: false, conversationRoute: 'legacy' }
  return { chatKey, isFirstChat: records.length === 0 }
}

const hasTurns = (tree?: DialogTreeItem): boolean =>
  Boolean(
    tree?.normalizedNewHistoryTurns?.length || tree?.newHistory?.conversationId || tree?.newHistory?.messages?.length,
  )

export function applyRouteToForm(
  form: FormData,
  route: ConversationRoute,
  { isFirstChat, conversationRoute }: RouteInfo,
  attachments: AttachmentEntry[] = [],
): void {
  // The form may have been filled before, so a `firstChat` left in it is removed.
  if (isFirstChat && !conversationRoute) form.set('firstChat', 'true')
  else form.delete('firstChat')
  if (route !== 'v2') return
  const files = collectAttachmentList(attachments)
  if (files.length === 0) return
  form.set('fileList', JSON.stringify(files))
  form.delete('fileUrl')
}
