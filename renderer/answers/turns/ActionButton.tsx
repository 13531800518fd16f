import type { MouseEvent, ReactNode } from 'react'
import { type MessageAction, MessageActionIcon } from '../../markdown'
import css from './ActionButton.module.css'

/** Draws the icon of a common action, or one of its own. */
type Face = { action: MessageAction; icon?: never } | { icon: ReactNode; action?: never }

type ActionButtonProps = Face & {
  label: string
  disabled?: boolean
  /** For a button that stays pressed. */
  pressed?: boolean
  /** For a button that opens something. */
  expanded?: boolean
  /** Absent: what stands around it is pressed. */
  onClick?: (event: MouseEvent<HTMLElement>) => void
}

/** A button of a message with its name above it. Dozens are on the screen: the style sheet draws the tooltip. */
export const ActionButton = ({ action, label, icon, disabled, pressed, expanded, onClick }: ActionButtonProps) => (
  <button
    type="button"
    className={css.button}
    aria-label={label}
    aria-pressed={pressed}
    aria-expanded={expanded}
    disabled={disabled}
    onClick={onClick}
  >
    {action ? <MessageActionIcon action={action} active={pressed} /> : icon}
  </button>
)
