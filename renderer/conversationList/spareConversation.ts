/**
 * A conversation that was left with nothing in it, such as one that was created for files which were removed. It isn't
 * listed, and the next new one is this one again.
 */
import { getDefaultStore } from 'jotai'
import type { ChatListItem } from '../../shared/service/conversations'
import type { Id } from '../../shared/service/endpoint'
import { conversationName } from './conversationRules'
import { dialogListAtom } from './state'

const { get, set } = getDefaultStore()

/** Until its first question, or until the user names it. */
const UNNAMED = '新对话'

let spare: ChatListItem | undefined

export function keepSpare(chatId: Id): void {
  const left = get(dialogListAtom).find(({ id }) => String(id) === String(chatId))
  if (!left || left.specialType || conversationName(left) !== UNNAMED) return
  spare = left
  set(dialogListAtom, withoutSpare)
}

/** Something may have happened to it meanwhile, as in another tab: then it is listed again, and stays alone. */
export function withoutSpare(list: ChatListItem[]): ChatListItem[] {
  const now = spare && list.find(({ id }) => id === spare?.id)
  if (!now || now.updateTime !== spare?.updateTime || now.name !== spare?.name) spare = undefined
  return spare ? list.filter((item) => item !== now) : list
}

export function takeSpare(): ChatListItem | undefined {
  const taken = spare
  spare = undefined
  return taken
}
