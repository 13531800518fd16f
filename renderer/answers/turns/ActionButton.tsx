import type { MouseEvent, ReactNode } from 'react'
import { type MessageAction, MessageActionIcon } from '../../markdown'
import css from './ActionButton.module.css'

interface ActionButtonProps {
  action: MessageAction
  label: string
  /** In place of the action's own. */
  icon?: ReactNode
  disabled?: boolean
  /** For a button that stays pressed. */
  pressed?: boolean
  /** Absent: what stands around it is pressed. */
  onClick?: (event: MouseEvent<HTMLElement>) => void
}

/** A button of a message with its name above it. Dozens are on the screen: the style sheet draws the tooltip. */
export const ActionButton = ({ action, label, icon, disabled, pressed, onClick }: ActionButtonProps) => (
  <button
    type="button"
    className={css.button}
    aria-label={label}
    aria-pressed={pressed}
    disabled={disabled}
    onClick={onClick}
  >
    {icon || <MessageActionIcon action={action} active={pressed} />}
  </button>
)
