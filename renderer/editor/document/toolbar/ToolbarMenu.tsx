/*
 * Joins a toolbar button to a menu that is mounted only while open. ToolbarMenu owns the open
 * state and the focus on the button; Menu places itself with useFloating, takes the focus and
 * reports choices and presses outside. Both sit in one span, through which each finds the button.
 */
import { type KeyboardEvent, type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import css from './toolbar.module.css'
import { ToolbarButton, type ToolbarButtonProps } from './ToolbarButton'
import { useFloating } from './useFloating'

interface ToolbarMenuProps extends Omit<ToolbarButtonProps, 'children' | 'onClick' | 'ref'> {
  /** Drawn on the button, in place of an icon. */
  sign?: ReactNode
  /** Rows or swatches; a press on any closes the menu. */
  children: ReactNode
  /** May refuse to open. */
  onOpen?: () => boolean
}

/** A button of a toolbar with a menu. It is drawn beside the button: for the bar around it, a press in it is one inside. */
export function ToolbarMenu({ sign, children, isActive, onOpen, ...button }: ToolbarMenuProps) {
  const [isOpen, setOpen] = useState(false)
  const box = useRef<HTMLSpanElement>(null)
  const close = (): void => {
    setOpen(false)
    // The focused entry disappears with the menu, so the button takes the focus back.
    trigger(box.current)?.focus()
  }
  // onOpen is asked only when opening, never when closing; without it the menu opens.
  const toggle = (): void => setOpen(!isOpen && (onOpen?.() ?? true))
  const handleKey = (event: KeyboardEvent): void => {
    if (event.key !== 'Escape' || !isOpen) return
    // An open menu uses up the key, so React handlers further out don't act on it too.
    event.stopPropagation()
    close()
  }
  /** An entry that gave the focus to nothing else went with it. */
  const handleChoice = (): void => {
    setOpen(false)
    // By the time the timer fires the menu is gone, and a focus that was in it has fallen to the
    // body. A focus the choice moved elsewhere stays there.
    setTimeout(() => document.activeElement === document.body && trigger(box.current)?.focus())
  }
  return (
    <span ref={box} className={css.menuPlace} onKeyDown={handleKey}>
      <ToolbarButton
        {...button}
        isActive={isActive ?? isOpen}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        onClick={toggle}
      >
        {sign}
      </ToolbarButton>
      {isOpen && (
        <Menu label={button.title} onChoice={handleChoice} onClose={() => setOpen(false)}>
          {children}
        </Menu>
      )}
    </span>
  )
}

/**
 * The toolbar button comes before the menu in the span, so the first match is never an entry.
 */
const trigger = (box: HTMLElement | null): HTMLElement | null => box?.querySelector('button') ?? null

interface MenuProps {
  label: string
  children: ReactNode
  onChoice: () => void
  onClose: () => void
}

function Menu({ label, children, onChoice, onClose }: MenuProps) {
  const menu = useRef<HTMLDivElement>(null)
  useFloating(menu, () => trigger(menu.current!.parentElement)!.getBoundingClientRect())
  // The place is computed asynchronously, so the menu isn't there yet; scrolling to it now would
  // make the page jump.
  useLayoutEffect(() => entriesOf(menu.current)[0]?.focus({ preventScroll: true }), [])
  const handlePress = useEffectEvent(({ target }: Event) => {
    // The parent span includes the button. Were a press on it taken as outside, the menu would
    // close and the click that follows would open it again.
    if (!menu.current?.parentElement?.contains(target as Node)) onClose()
  })
  useEffect(() => {
    const press = (event: Event): void => handlePress(event)
    // Capturing sees the press even if a handler on the way stops it.
    document.addEventListener('pointerdown', press, true)
    return () => document.removeEventListener('pointerdown', press, true)
  }, [])
  const handleKey = (event: KeyboardEvent): void => {
    const by = { ArrowDown: 1, ArrowRight: 1, ArrowUp: -1, ArrowLeft: -1 }[event.key]
    if (event.key === 'Tab') onClose()
    if (!by) return
    event.preventDefault()
    const entries = entriesOf(menu.current)
    const at = entries.findIndex((entry) => entry === document.activeElement)
    // Wraps at both ends: with five entries, 4 + 1 gives 0, and 0 - 1 gives -1, which at() reads
    // as the last. Without entries the index is NaN and nothing is focused.
    entries.at((at + by) % entries.length)?.focus()
  }
  return (
    <div ref={menu} role="menu" aria-label={label} className={css.menu} onKeyDown={handleKey} onClick={onChoice}>
      {children}
    </div>
  )
}

/**
 * Disabled entries can't take the focus and are skipped.
 */
const entriesOf = (menu: HTMLElement | null): HTMLElement[] => [
  ...(menu?.querySelectorAll<HTMLElement>('button:enabled') ?? []),
]
