/*
 * Draws a round plus button and a popover of actions beside it. The caller holds the open state,
 * and each way of closing ends in `onOpenChange(false)`. `OnceOpen` puts off making the popover
 * until the first opening, and `At` then gives it the button's element from `trigger`. Focus goes
 * to the first enabled entry after opening, moves by the keys handled here, and comes back to the
 * button when the user leaves.
 */
import { Popover } from 'antd'
import { useEffect, useEffectEvent, useRef, type KeyboardEvent, type MouseEvent, type ReactNode } from 'react'
import { At } from './At'
import { IconButton } from '../marks/IconButton'
import { OnceOpen } from './OnceOpen'

interface MoreActionsMenuProps {
  open: boolean
  onOpenChange: (open: boolean) => void
  disabled?: boolean
  /** Buttons; a click on any of them closes the menu. */
  children: ReactNode
}

export function MoreActionsMenu({ open, onOpenChange, disabled, children }: MoreActionsMenuProps) {
  const trigger = useRef<HTMLButtonElement>(null)
  const menu = useRef<HTMLDivElement>(null)

  // Reads the latest `onOpenChange` at each call, so the window listener can be added once and
  // still never calls an old one.
  const close = useEffectEvent(() => onOpenChange(false))
  useEffect(() => {
    const handleHidden = (): void => close()
    window.addEventListener('workbench-surface-hidden', handleHidden)
    return () => window.removeEventListener('workbench-surface-hidden', handleHidden)
  }, [])

  const handleClick = ({ target, currentTarget }: MouseEvent): void => {
    if (!(target instanceof Element && target.closest('button'))) return
    onOpenChange(false)
    // a dialog that the button opens gives the focus back to what is still there
    if (currentTarget.contains(document.activeElement)) trigger.current?.focus()
  }
  const leave = (): void => {
    onOpenChange(false)
    trigger.current?.focus()
  }
  const handleKeyDown = (event: KeyboardEvent): void => {
    // While the menu is closed, Escape passes on to whatever surrounds the button.
    if (event.key !== 'Escape' || !open) return
    event.stopPropagation()
    leave()
  }
  // the menu stands at the end of the page: Tab alone would go through everything else before it
  const handleMenuKeyDown = (event: KeyboardEvent): void => {
    handleKeyDown(event)
    const isTab = event.key === 'Tab'
    const isBack = event.key === 'ArrowUp' || (isTab && event.shiftKey)
    if (!isBack && !isTab && event.key !== 'ArrowDown') return
    // Also for a Tab that leaves: the browser would otherwise move the focus on from the button at
    // once.
    event.preventDefault()
    const entries = entriesOf(menu.current)
    // With three entries, arrow down on the last gives 3, and 3 % 3 is the first; arrow up on the
    // first gives -1, which `at` reads as the last. Tab doesn't wrap: `entries[3]` and
    // `entries[-1]` are undefined, so it leaves the menu.
    const next = entries.findIndex((entry) => entry === document.activeElement) + (isBack ? -1 : 1)
    if (isTab && !entries[next]) leave()
    else entries.at(next % entries.length)?.focus()
  }
  return (
    <>
      <IconButton
        ref={trigger}
        icon="plus"
        label="更多操作"
        size={32}
        round
        expanded={open}
        aria-haspopup
        disabled={disabled}
        onKeyDown={handleKeyDown}
        onClick={() => onOpenChange(!open)}
      />
      <OnceOpen open={open}>
        <Popover
          open={open}
          onOpenChange={onOpenChange}
          trigger="click"
          placement="topLeft"
          arrow={false}
          styles={{ container: { padding: 4 } }}
          afterOpenChange={(isOpen) => isOpen && entriesOf(menu.current)[0]?.focus()}
          content={
            <div ref={menu} role="group" aria-label="更多操作菜单" onClick={handleClick} onKeyDown={handleMenuKeyDown}>
              {children}
            </div>
          }
        >
          <At element={trigger} />
        </Popover>
      </OnceOpen>
    </>
  )
}

const entriesOf = (menu: HTMLElement | null): HTMLElement[] => [
  ...(menu?.querySelectorAll<HTMLElement>('button:enabled') ?? []),
]
