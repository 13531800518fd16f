/*
 * Asks before conversations are deleted, deletes them, and says how it went. The caller owns the
 * list of items, and the dialog is open as long as that list isn't empty. After the deletion the
 * caller first learns what is gone and what failed, then the change is told with the ids of those
 * gone, and last the user sees a message.
 */
import type { ChatListItem } from '../../shared/service/conversations'
import { characterDeletion, deleteConversations, listedName } from '../conversationList'
import { popups } from '../shell/popups'
import { DeleteConfirmModal } from '../shell/ui/floating/DeleteConfirmModal'
import { tellChange } from './tellChange'

interface DeleteDialogProps {
  /** None: closed. */
  items: readonly ChatListItem[]
  /** Those that the list doesn't show now. */
  hidden?: readonly ChatListItem[]
  onClose: () => void
  /** The dialog stays for those that couldn't be deleted. */
  onDeleted: (gone: readonly ChatListItem[], failed: ChatListItem[]) => void
}

const LOST = '删除对话后，聊天记录将不可恢复。'

function describe(items: readonly ChatListItem[], hidden: readonly ChatListItem[]): { title: string; note: string } {
  if (items.length > 1) {
    // Names the ones out of sight, so that nobody deletes them unawares.
    const names = hidden.map((item) => `“${listedName(item)}”`).join('、')
    const others = hidden.length > 0 ? `其中 ${hidden.length} 个不在当前列表里：${names}。` : ''
    return { title: `确定删除所选的 ${items.length} 个对话？`, note: others + LOST }
  }
  // Undefined while the dialog is closed; it still needs some title then.
  const [only] = items.length === 1 ? items : []
  // Checked before botId, so an item with both is treated as a character.
  if (only?.personalityId) return { title: characterDeletion(only.agentName), note: '' }
  if (only?.botId) return { title: '确定移除该智能体对话？', note: '' }
  return { title: '确定删除当前对话窗口？', note: (only ? `“${listedName(only)}”：` : '') + LOST }
}

export function DeleteDialog({ items, hidden = [], onClose, onDeleted }: DeleteDialogProps) {
  const { title, note } = describe(items, hidden)
  const remove = async (): Promise<void> => {
    const outcome = await deleteConversations(items)
    // Without an outcome nothing is reported and the items stay as they are.
    if (!outcome) return
    const { gone, failed, error } = outcome
    onDeleted(gone, failed)
    if (gone.length > 0) tellChange(gone.map(({ id }) => id))
    // Success is told only if none failed: with 2 of 3 gone, those 2 are passed on and the error
    // message appears.
    if (failed.length === 0) return void popups.message.success('删除成功')
    console.error('删除失败:', error)
    void popups.message.error('删除失败')
  }
  return (
    <DeleteConfirmModal
      visible={items.length > 0}
      content={title}
      note={note}
      okText="删除"
      setVisible={onClose}
      onAgree={remove}
    />
  )
}
