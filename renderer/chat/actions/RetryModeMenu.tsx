/*
 * A small arrow button that opens a menu with the ways to ask again. Choosing an entry calls
 * onReAnswer with its mode; asking itself is left to the caller. The open state is held here,
 * because scrolling closes the menu as well as the dropdown's own triggers.
 */
import { Dropdown, type DropdownProps } from 'antd'
import { useRef, useState } from 'react'
import { useCloseOnScroll } from '../../answers'
import { endMenuKey } from '../../shell/ui/floating/endMenuKey'
import { Icon, type IconName } from '../../shell/ui/marks/Icon'
import css from './RetryModeMenu.module.css'

export type RetryMode = 'normal' | 'deepThink'

/**
 * The order is that of the menu. The key is what onReAnswer receives, so a new entry needs its
 * name in RetryMode first.
 */
const modes: { key: RetryMode; icon: IconName; label: string; description: string }[] = [
  { key: 'normal', icon: 'reload', label: '重试', description: '使用标准模式重新回答' },
  { key: 'deepThink', icon: 'think', label: '重试并展示思考过程', description: '使用深度推理模式重新回答' },
]

interface RetryModeMenuProps {
  disabled: boolean
  onReAnswer: (mode: RetryMode) => void
}

/** Beside the button that asks again: how to ask. */
export function RetryModeMenu({ disabled, onReAnswer }: RetryModeMenuProps) {
  const [isOpen, setOpen] = useState(false)
  const button = useRef<HTMLButtonElement>(null)
  // The source tells how the menu closed: 'trigger' for the button or a click elsewhere, 'menu'
  // for a choice. Only the former gives the focus back to the arrow.
  const handleOpenChange: DropdownProps['onOpenChange'] = (willOpen, { source }) => {
    setOpen(willOpen)
    // a choice leads on to the composer
    if (!willOpen && source === 'trigger') button.current?.focus()
  }
  // Sets the state directly and so passes by handleOpenChange: closing by scrolling doesn't move
  // the focus.
  useCloseOnScroll(isOpen, () => setOpen(false))
  const items = modes.map(({ key, icon, label, description }) => ({
    key,
    icon: <Icon name={icon} size={16} />,
    label: (
      <>
        {label}
        <small className={css.description}>{description}</small>
      </>
    ),
    // The menu's event goes to endMenuKey before the question is asked again, while it is still
    // being handled.
    onClick: (choice: Parameters<typeof endMenuKey>[0]) => {
      endMenuKey(choice)
      onReAnswer(key)
    },
  }))
  return (
    <Dropdown
      open={isOpen}
      onOpenChange={handleOpenChange}
      trigger={['click']}
      disabled={disabled}
      menu={{ items }}
      rootClassName={css.menu}
      autoFocus
    >
      <button
        ref={button}
        type="button"
        className={css.arrow}
        aria-label="重新回答的方式"
        aria-haspopup="menu"
        aria-expanded={isOpen}
        disabled={disabled}
      >
        <Icon name="unfold" size={16} />
      </button>
    </Dropdown>
  )
}
