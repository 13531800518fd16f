/*
 * Deletes a conversation with an agent or a character once the user has confirmed it. Both
 * handlers refuse while an answer is running, then share one dialog, which deletes at the service,
 * resets the selection and reloads the list the handler named.
 */
import type { ChatListItem } from '../../shared/service/conversations'
import type { Id } from '../../shared/service/endpoint'
import { deleteChatList } from './conversationsApi'
import { persistedLocale } from '../shell/texts/locale'
import { popups } from '../shell/popups'
import { localeConfig } from '../shell/texts'
import { judgeAnswering } from './answering'
import { getBotList, getPersonalityList } from './loadLists'
import { choose } from './openConversation'
import { listTexts } from './texts'

const texts = localeConfig[persistedLocale]

function confirmDeletion(title: string, id: Id, reloadList: () => void): void {
  const remove = async (): Promise<void> => {
    try {
      await deleteChatList(id)
    } catch (error) {
      console.warn('The conversation was not deleted', error)
      return
    }
    void popups.message.success(listTexts.btnDeleted)
    choose({ chatId: '', kind: 'agent' })
    reloadList()
  }
  popups.modal.confirm({
    title,
    okText: texts.btnOk,
    cancelText: texts.btnCancel,
    autoFocusButton: null,
    onOk: remove,
  })
}

/**
 * True from judgeAnswering means busy, and the user has been warned by then, so nothing more is
 * said here.
 */
export function handleDeleteOneBotDialog(id: Id): void {
  if (!judgeAnswering()) confirmDeletion(listTexts.makeSureDeleteChat, id, () => void getBotList())
}

/** The character forgets the user, too. */
export const characterDeletion = (agentName = ''): string =>
  `将重置您与${agentName}的所有记忆，并删除聊天记录，下次对话你们将重新认识，确认吗？`

/**
 * Without an agentName the default '' applies, and the question reads 将重置您与的所有记忆 with no name in
 * it.
 */
export function handleDeleteOnePersonalityDialog({ id, agentName }: Pick<ChatListItem, 'id' | 'agentName'>): void {
  if (judgeAnswering()) return
  confirmDeletion(characterDeletion(agentName), id, () => void getPersonalityList())
}
