import type { ChatListItem } from '../../shared/service/conversations'
import { characterDeletion, deleteConversations } from '../conversationList'
import { popups } from '../shell/popups'
import { DeleteConfirmModal } from '../shell/ui/floating/DeleteConfirmModal'
import { tellChange } from './tellChange'

interface DeleteDialogProps {
  /** None: closed. */
  items: readonly ChatListItem[]
  onClose: () => void
  /** The dialog stays for those that couldn't be deleted. */
  onDeleted: (gone: readonly ChatListItem[], failed: ChatListItem[]) => void
}

function describe(items: readonly ChatListItem[]): { title: string; note: string } {
  const [only] = items.length === 1 ? items : []
  if (only?.personalityId) return { title: characterDeletion(only.agentName), note: '' }
  if (only?.botId) return { title: '确定移除该智能体对话？', note: '' }
  return { title: '确定删除当前对话窗口？', note: '删除对话后，聊天记录将不可恢复。' }
}

export function DeleteDialog({ items, onClose, onDeleted }: DeleteDialogProps) {
  const { title, note } = describe(items)
  const remove = async (): Promise<void> => {
    const outcome = await deleteConversations(items)
    if (!outcome) return
    const { gone, failed, error } = outcome
    onDeleted(gone, failed)
    if (gone.length > 0) tellChange(gone.map(({ id }) => id))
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
