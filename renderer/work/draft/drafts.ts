import { getDefaultStore } from 'jotai'
import type { Id } from '../../../shared/service/endpoint'
import { userInfo } from '../../shell/state/account'
import { bringBack, keepTextsForReload, textsBeforeReload } from '../../shell/state/textsAcrossReloads'
import { TaskDraft } from './TaskDraft'

/** By account and conversation; a new conversation has an empty id. */
const drafts = new Map<string, TaskDraft>()
const before = textsBeforeReload('work')
const placeOf = (chatId: Id): string => `${getDefaultStore().get(userInfo)?.uid ?? ''}/${chatId}`

export function draftOf(chatId: Id): TaskDraft {
  const place = placeOf(chatId)
  const known = drafts.get(place)
  if (known) return known
  const draft = new TaskDraft()
  bringBack(draft, before.get(place))
  before.delete(place)
  drafts.set(place, draft)
  return draft
}

/** @param complete gives back what has been taken and hasn't gone. The returned function ends that. */
export const keepDraftsForReload = (complete: () => void): (() => void) =>
  keepTextsForReload('work', () => {
    complete()
    return [...before, ...[...drafts].map(([place, draft]): [string, string] => [place, draft.forReload])]
  })

/** The service knows the new conversation now. */
export function moveNewDraft(chatId: Id): void {
  drafts.set(placeOf(chatId), draftOf(''))
  drafts.delete(placeOf(''))
}

/** Another account has signed in. What waits is there again when its own one returns. */
export function putDraftsAway(): void {
  for (const [place, draft] of drafts) {
    before.set(place, draft.forReload)
    draft.clear()
  }
  drafts.clear()
}
