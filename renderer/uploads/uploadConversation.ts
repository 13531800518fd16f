import { getDefaultStore } from 'jotai'
import type { DialogTreeItem } from '../../shared/service/conversations'
import type { Id } from '../../shared/service/endpoint'
import {
  adoptConversation,
  batchDeleteDialog,
  conversationName,
  createConversation,
  currentBotId,
  currentChatId,
  dialogListAtom,
  forgetDeleted,
  getChatHistoryTreeList,
  isBotMode,
  onConversationChange,
  openingChatId,
  refreshConversations,
} from '../conversationList'
import { tell } from '../shell/host'
import { tellFailure } from '../shell/tellFailure'

const { get } = getDefaultStore()

/** General conversations that this page has created here, with their first names. */
const begun = new Map<string, string | undefined>()
const nameOf = (chatId: Id): string | undefined => {
  const entry = get(dialogListAtom).find(({ id }) => String(id) === String(chatId))
  return entry && conversationName(entry)
}

/** All files that are added before it exists wait for the same conversation. */
let pending: Promise<Id> | undefined
/** Raised when another conversation opens. */
let turn = 0
onConversationChange(() => {
  pending = undefined
  turn++
})

/** The open conversation, created if it is a new one. */
export async function findUploadConversation(): Promise<Id> {
  const open = get(currentChatId)
  if (open) return open
  if (!pending) {
    const own = turn
    const creation = create(() => own === turn)
    pending = creation
    creation
      .catch((error: unknown) => tellFailure(error, '创建对话失败，请重试'))
      .finally(() => {
        if (pending === creation) pending = undefined
      })
  }
  return pending
}

async function create(isWanted: () => boolean): Promise<Id> {
  const companion = { botId: (get(isBotMode) && get(currentBotId)) || undefined }
  try {
    const { id } = await createConversation(companion, () => isWanted() && !get(currentChatId))
    adoptConversation(id)
    refreshConversations({ changed: true }).then(
      () => begun.set(String(id), nameOf(id)),
      (error: unknown) => console.warn('The list was not loaded', error),
    )
    return id
  } catch (error) {
    // a question may have got its conversation meanwhile
    const open = isWanted() && get(currentChatId)
    if (open) return open
    throw error
  }
}

const isEmpty = ({ historyList, newHistory, newHistoryList, chatFileListNoReq }: DialogTreeItem): boolean =>
  [historyList, newHistory?.messages, newHistoryList, chatFileListNoReq].every((list) => !list?.length)

/** The user has left a conversation that seems empty: it goes if it was created for files that are gone again. */
export async function removeUnused(chatId: Id): Promise<void> {
  const name = begun.get(String(chatId))
  if (!name || name !== nameOf(chatId)) return
  // something may have come into it in another tab
  const topics = await getChatHistoryTreeList(chatId)
  const isBack = [currentChatId, openingChatId].some((open) => String(get(open)) === String(chatId))
  if (isBack || !topics?.every(isEmpty)) return
  await batchDeleteDialog([chatId])
  forgetDeleted([chatId])
  tell('conversations:changed', [Number(chatId)])
}
