import type { MouseEvent } from 'react'
import { Icon, type IconName } from '../../shell/ui/marks/Icon'
import css from './TitleButton.module.css'

interface TitleButtonProps {
  icon: IconName
  label: string
  /** Stands in place of the label, with a key that does the same. */
  tooltip?: string
  /** Shows the label beside the icon. */
  wide?: boolean
  /** Stands behind the label, and gives way first where there is little room. */
  note?: string
  pressed?: boolean
  expanded?: boolean
  disabled?: boolean
  onClick: (event: MouseEvent) => void
}

/** A button of the title bar. */
export const TitleButton = ({
  icon,
  label,
  tooltip,
  wide,
  note,
  pressed,
  expanded,
  disabled,
  onClick,
}: TitleButtonProps) => (
  <button
    type="button"
    className={css.button}
    title={tooltip ?? label}
    aria-label={label}
    aria-pressed={pressed}
    aria-expanded={expanded}
    disabled={disabled}
    onClick={onClick}
  >
    <Icon name={icon} size={18} />
    {wide && <span>{label}</span>}
    {note && <bdi className={css.note}>{note}</bdi>}
  </button>
)
