/*
 * Keeps which conversation is being renamed and which are being deleted, apart from the menu,
 * which the caller opens through asked. The menu's choices fill that state, so a dialog stays open
 * after the caller has set asked back to null.
 */
import { useState } from 'react'
import type { ChatListItem } from '../../shared/service/conversations'
import { type AskedMenu, ConversationMenu } from './ConversationMenu'
import { DeleteDialog } from './DeleteDialog'
import { RenameDialog } from './RenameDialog'

interface RecentActionsProps {
  asked: AskedMenu | null
  onClose: () => void
}

/** The menu of an entry in the sidebar, and the dialogs to which it leads. */
export function RecentActions({ asked, onClose }: RecentActionsProps) {
  const [renamed, setRenamed] = useState<ChatListItem | null>(null)
  // Empty means that nothing is to be deleted. After a deletion the items that failed become the
  // new list.
  const [deleted, setDeleted] = useState<ChatListItem[]>([])
  return (
    <>
      {asked && (
        <ConversationMenu
          key={asked.item.id}
          asked={asked}
          onClose={onClose}
          onRename={setRenamed}
          onDelete={(item) => setDeleted([item])}
        />
      )}
      {renamed && <RenameDialog item={renamed} onClose={() => setRenamed(null)} />}
      <DeleteDialog
        items={deleted}
        onClose={() => setDeleted([])}
        onDeleted={(_gone, failed) => setDeleted([...failed])}
      />
    </>
  )
}
