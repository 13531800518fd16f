/*
 * Offers the desk's modes as a radio group, with a plus button beside the selected one while its
 * conversation is open. The parent owns the mode: clicks and arrow keys pass through onSelect, and
 * what is checked follows from the `mode` that comes back as a prop.
 */
import { useRef, type KeyboardEvent } from 'react'
import { Icon } from '../shell/ui/marks/Icon'
import { IconButton } from '../shell/ui/marks/IconButton'
import type { DeskMode } from '../conversationList'
import css from './DeskSidebar.module.css'

const modes = [
  { mode: 'chat', label: '对话', icon: 'chat', begin: '新对话' },
  { mode: 'work', label: '工作', icon: 'work', begin: '新任务' },
] as const

interface ModeSwitchProps {
  mode: DeskMode
  /** A new conversation of the mode is on screen. */
  isShown: boolean
  /** A conversation of the mode is on screen: the entry leads to a new one. */
  isOpen: boolean
  /** False: the switch is refused. */
  onSelect: (mode: DeskMode) => Promise<boolean>
}

export function ModeSwitch({ mode, isShown, isOpen, onSelect }: ModeSwitchProps) {
  // Filled by the ref callbacks below, so that a key press can move the focus to the other mode's
  // button.
  const buttons = useRef<Partial<Record<DeskMode, HTMLButtonElement | null>>>({})

  const handleKeyDown = async (event: KeyboardEvent): Promise<void> => {
    if (!event.key.startsWith('Arrow')) return
    event.preventDefault()
    // With two modes, an arrow in either direction leads to the other one: from work to chat and
    // back. A third mode would need an order here.
    const other = mode === 'work' ? 'chat' : 'work'
    // After a refusal the focus stays where it is.
    if (await onSelect(other)) buttons.current[other]?.focus()
  }
  return (
    <div role="radiogroup" aria-label="聊天模式" className={css.group} onKeyDown={(event) => void handleKeyDown(event)}>
      {modes.map(({ mode: own, label, icon, begin }) => (
        <div key={own} role="none" className={css.mode}>
          <button
            ref={(button) => void (buttons.current[own] = button)}
            type="button"
            role="radio"
            aria-checked={mode === own}
            tabIndex={mode === own ? 0 : -1}
            className={css.entry}
            data-selected={isShown && mode === own}
            // where nothing changes, the cursor stays in the composer
            onMouseDown={(event) => isShown && mode === own && event.preventDefault()}
            onClick={() => void onSelect(own)}
          >
            <Icon name={icon} />
            {label}
          </button>
          {isOpen && mode === own && <IconButton icon="plus" label={begin} onClick={() => void onSelect(own)} />}
        </div>
      ))}
    </div>
  )
}
