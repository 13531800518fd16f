/*
 * Looks up the open conversation in the lists and passes on what it finds: the entry to the chat
 * info store, the permission to ask to the session. For a bot or character it also has the mixed
 * list loaded again, whose arrival runs the lookup once more.
 */
import { useAtomValue } from 'jotai'
import { useEffect } from 'react'
import { type ChatSession, useChat } from '../conversation'
import {
  dialogListAtom,
  isBotMode,
  isCreateNewDialogAtom,
  mixedChatListAtom,
  refreshMixedConversations,
  specialChatIdsAtom,
  useAiCharacterStore,
  useNormalChatInfoStore,
} from '../conversationList'

/** What the lists know of the open conversation: its kind, and whether it takes questions. */
export function useListEntry(session: ChatSession): void {
  const chatId = useChat(session, (state) => state.chatId)
  const dialogList = useAtomValue(dialogListAtom)
  const mixedList = useAtomValue(mixedChatListAtom)
  const isWithAgent = useAtomValue(isBotMode)
  const isWithCharacter = useAiCharacterStore(({ isAiMode }) => isAiMode)
  const specialChats = useAtomValue(specialChatIdsAtom)
  const isNew = useAtomValue(isCreateNewDialogAtom)

  useEffect(() => {
    if (!chatId || !(isWithAgent || isWithCharacter)) return
    refreshMixedConversations().catch((error: unknown) => console.warn('The list was not loaded', error))
  }, [chatId, isWithAgent, isWithCharacter])

  useEffect(() => {
    // List ids may be numbers, while chatId is a string.
    const isOpen = ({ id }: { id: number | string }): boolean => String(id) === chatId
    const entry = dialogList.find(isOpen) ?? mixedList.find(isOpen)
    useNormalChatInfoStore.getState().setNormalChatInfo({ ...entry })
    // A truthy value of the entry wins; otherwise the special chat's value counts, then the
    // entry's own. Entry 0 with special 1 gives 1, entry 0 alone gives 0 and so enabled false. If
    // none is known, the session stays as it was.
    const enable = entry?.enable || (specialChats.find(isOpen)?.enable ?? entry?.enable)
    if (!isNew && enable !== undefined) session.update({ enabled: enable !== 0 })
  }, [session, chatId, dialogList, mixedList, specialChats, isNew])
}
