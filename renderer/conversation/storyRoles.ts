import { atom } from 'jotai'
import type { StoryRole } from '../../shared/service/agents'
import { conversationAtom } from '../conversationList'
import { lastChildChatIdAtom } from './state'

/** A page of the open picture book is being drawn. */
export const pictureBookLoadingAtom = conversationAtom(false)

/** The roles that were chosen for the stories of the open picture book. */
export const bookRolesAtom = conversationAtom<readonly StoryRole[]>([])

/** It isn't known yet who plays in the story: the roles are being loaded, or a choice is being saved. */
export const areRolesPendingAtom = conversationAtom(false)

/** Of the story that is being told: each topic of the conversation is one. */
export const storyRolesAtom = atom((get) => {
  const story = String(get(lastChildChatIdAtom))
  return get(bookRolesAtom).filter(({ childChatId }) => String(childChatId) === story)
})
