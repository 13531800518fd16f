import { getDefaultStore } from 'jotai'
import type { Id } from '../../../shared/service/endpoint'
import { userInfo } from '../../shell/state/account'
import { TaskDraft } from './TaskDraft'

/** By account and conversation; a new conversation has an empty id. */
const drafts = new Map<string, TaskDraft>()
const placeOf = (chatId: Id): string => `${getDefaultStore().get(userInfo)?.uid ?? ''}/${chatId}`

export function draftOf(chatId: Id): TaskDraft {
  const draft = drafts.get(placeOf(chatId)) ?? new TaskDraft()
  drafts.set(placeOf(chatId), draft)
  return draft
}

/** The service knows the new conversation now. */
export function moveNewDraft(chatId: Id): void {
  drafts.set(placeOf(chatId), draftOf(''))
  drafts.delete(placeOf(''))
}

/** Another account has signed in. */
export function forgetDrafts(): void {
  for (const draft of drafts.values()) draft.clear()
  drafts.clear()
}
