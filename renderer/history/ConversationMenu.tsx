import { Dropdown, type MenuProps } from 'antd'
import { useState } from 'react'
import type { ChatListItem } from '../../shared/service/conversations'
import { endMenuKey } from '../shell/ui/floating/endMenuKey'
import { entryItems } from './entryItems'
import css from './History.module.css'

/** A conversation whose menu was asked for, by a right click or the menu key, and where in the window. */
export interface AskedMenu {
  item: ChatListItem
  x: number
  y: number
}

interface ConversationMenuProps {
  asked: AskedMenu
  onClose: () => void
  onRename: (item: ChatListItem) => void
  onDelete: (item: ChatListItem) => void
}

export function ConversationMenu({ asked: { item, x, y }, onClose, onRename, onDelete }: ConversationMenuProps) {
  const [entry] = useState(() => document.activeElement)
  const close = (): void => {
    if (entry instanceof HTMLElement) entry.focus({ preventScroll: true })
    onClose()
  }
  const handleChoice: MenuProps['onClick'] = (choice) => {
    endMenuKey(choice)
    // first, since a dialog gives the focus back to where it found it
    close()
    if (choice.key === 'rename') onRename(item)
    else onDelete(item)
  }
  return (
    <Dropdown
      open
      onOpenChange={(isOpen) => !isOpen && close()}
      trigger={['click']}
      placement="bottomLeft"
      autoFocus
      rootClassName={css.menu}
      menu={{ items: entryItems(item), onClick: handleChoice }}
    >
      {/* without a size it would count as hidden, and its menu, too */}
      <span style={{ position: 'fixed', left: x, top: y, width: 1, height: 1 }} />
    </Dropdown>
  )
}
