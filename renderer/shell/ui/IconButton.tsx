/*
 * Renders a button that shows only an icon, so the label serves as its accessible name. Leaving
 * out `pressed` or `expanded` omits the ARIA attribute, whereas false announces a toggle that is
 * off or something collapsed.
 */
import type { MouseEvent, Ref } from 'react'
import { Icon, type IconName } from './Icon'
import css from './IconButton.module.css'

interface IconButtonProps {
  ref?: Ref<HTMLButtonElement>
  icon: IconName
  /** Its name, and its tooltip. */
  label: string
  /** For a button that stays pressed. */
  pressed?: boolean
  expanded?: boolean
  disabled?: boolean
  size?: 20 | 28 | 32
  onClick: (event: MouseEvent<HTMLButtonElement>) => void
}

/**
 * From the button's size to its icon's, in pixels. A new size needs an entry here and in the
 * `size` prop.
 */
const ICON_SIZE = { 20: 12, 28: 18, 32: 20 } as const

export const IconButton = ({ ref, icon, label, pressed, expanded, disabled, size = 28, onClick }: IconButtonProps) => (
  <button
    ref={ref}
    type="button"
    className={css.button}
    data-size={size}
    title={label}
    aria-label={label}
    aria-pressed={pressed}
    aria-expanded={expanded}
    disabled={disabled}
    onClick={onClick}
  >
    <Icon name={icon} size={ICON_SIZE[size]} />
  </button>
)
