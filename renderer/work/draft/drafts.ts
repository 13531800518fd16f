import { getDefaultStore } from 'jotai'
import type { Id } from '../../../shared/service/endpoint'
import { userInfo } from '../../shell/state/account'
import { bringBack, KeptTexts } from '../../shell/state/textsAcrossReloads'
import { TaskDraft } from './TaskDraft'

/** By account and conversation; a new conversation has an empty id. */
const drafts = new Map<string, TaskDraft>()
const kept = new KeptTexts('work', () => [...drafts].map(([place, draft]) => [place, draft.forReload]))
const placeOf = (chatId: Id): string => `${getDefaultStore().get(userInfo)?.uid ?? ''}/${chatId}`

export function draftOf(chatId: Id): TaskDraft {
  const place = placeOf(chatId)
  const known = drafts.get(place)
  if (known) return known
  const draft = new TaskDraft(() => kept.writeSoon())
  bringBack((text) => draft.restore(text), kept.take(place))
  drafts.set(place, draft)
  return draft
}

/**
 * Call it before the draft is taken: if the page ends before the task has gone, it is back in its composer. The returned
 * function ends that.
 */
export const holdDraft = (chatId: Id): (() => void) => kept.hold(placeOf(chatId), draftOf(chatId).forReload)

/** The service knows the new conversation now. */
export function moveNewDraft(chatId: Id): void {
  drafts.set(placeOf(chatId), draftOf(''))
  drafts.delete(placeOf(''))
  kept.writeSoon()
}

/** Another account has signed in. What waits is there again when its own one returns. */
export function putDraftsAway(): void {
  for (const [place, draft] of drafts) {
    kept.putBack(place, draft.forReload)
    draft.clear()
  }
  drafts.clear()
}
