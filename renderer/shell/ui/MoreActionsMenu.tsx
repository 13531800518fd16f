/*
 * Puts a plus button before a popover of further actions. Whether it is open belongs to the
 * parent: a click on an action, Escape and the window's `workbench-surface-hidden` event all just
 * ask for closing through `onOpenChange`.
 */
import { PlusOutlined } from '@ant-design/icons'
import { Button, Popover } from 'antd'
import { useEffect, useEffectEvent, useRef, type KeyboardEvent, type MouseEvent, type ReactNode } from 'react'

interface MoreActionsMenuProps {
  open: boolean
  onOpenChange: (open: boolean) => void
  disabled?: boolean
  /** Buttons; a click on any of them closes the menu. */
  children: ReactNode
}

export function MoreActionsMenu({ open, onOpenChange, disabled, children }: MoreActionsMenuProps) {
  const trigger = useRef<HTMLButtonElement>(null)

  // An effect event sees the latest `onOpenChange`, so the listener below can be registered once
  // and still not call an outdated one.
  const close = useEffectEvent(() => onOpenChange(false))
  useEffect(() => {
    const handleHidden = (): void => close()
    window.addEventListener('workbench-surface-hidden', handleHidden)
    return () => window.removeEventListener('workbench-surface-hidden', handleHidden)
  }, [])

  const handleClick = ({ target, currentTarget }: MouseEvent): void => {
    // A press on an icon or text inside a button counts as that button; one on the padding between
    // them leaves the menu open.
    if (!(target instanceof Element && target.closest('button'))) return
    onOpenChange(false)
    // a dialog that the button opens gives the focus back to what is still there
    if (currentTarget.contains(document.activeElement)) trigger.current?.focus()
  }
  const handleKeyDown = (event: KeyboardEvent): void => {
    // While the menu is open, Escape stops here, so that a surrounding panel doesn't close with
    // it. Once it is closed, the key passes on.
    if (event.key !== 'Escape' || !open) return
    event.stopPropagation()
    onOpenChange(false)
    trigger.current?.focus()
  }
  return (
    <Popover
      open={open}
      onOpenChange={onOpenChange}
      trigger="click"
      placement="topLeft"
      arrow={false}
      styles={{ container: { padding: 4, boxShadow: '0 0 0 1px var(--ui-border), var(--ui-shadow)' } }}
      content={
        <div role="group" aria-label="更多操作菜单" onClick={handleClick} onKeyDown={handleKeyDown}>
          {children}
        </div>
      }
    >
      <Button
        ref={trigger}
        type="text"
        shape="circle"
        aria-label="更多操作"
        aria-haspopup="true"
        aria-expanded={open}
        disabled={disabled}
        icon={<PlusOutlined />}
        onKeyDown={handleKeyDown}
      />
    </Popover>
  )
}
