import { useRef, type KeyboardEvent } from 'react'
import { Icon } from '../shell/ui/marks/Icon'
import type { DeskMode } from '../conversationList'
import css from './DeskSidebar.module.css'

const modes = [
  { mode: 'chat', label: '对话', icon: 'chat' },
  { mode: 'work', label: '工作', icon: 'work' },
] as const

interface ModeSwitchProps {
  mode: DeskMode
  /** A new conversation of the mode is on screen. */
  isShown: boolean
  onSelect: (mode: DeskMode) => void
  /** False: the switch is refused. */
  onArrow: (mode: DeskMode) => boolean
}

export function ModeSwitch({ mode, isShown, onSelect, onArrow }: ModeSwitchProps) {
  const buttons = useRef<Partial<Record<DeskMode, HTMLButtonElement | null>>>({})

  const handleKeyDown = (event: KeyboardEvent): void => {
    if (!event.key.startsWith('Arrow')) return
    event.preventDefault()
    const other = mode === 'work' ? 'chat' : 'work'
    if (onArrow(other)) buttons.current[other]?.focus()
  }
  return (
    <div role="radiogroup" aria-label="聊天模式" className={css.group} onKeyDown={handleKeyDown}>
      {modes.map(({ mode: own, label, icon }) => (
        <button
          key={own}
          ref={(button) => void (buttons.current[own] = button)}
          type="button"
          role="radio"
          aria-checked={mode === own}
          tabIndex={mode === own ? 0 : -1}
          className={css.entry}
          data-selected={isShown && mode === own}
          onClick={() => onSelect(own)}
        >
          <Icon name={icon} />
          {label}
        </button>
      ))}
    </div>
  )
}
