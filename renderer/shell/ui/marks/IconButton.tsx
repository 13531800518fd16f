/*
 * Draws a button that holds nothing but an icon; the caller's ref, click and key handlers and
 * disabled state reach the native element through `rest`.
 */
import type { ComponentProps } from 'react'
import { Icon, type IconName } from './Icon'
import css from './IconButton.module.css'

type ButtonProps = Pick<ComponentProps<'button'>, 'ref' | 'disabled' | 'onKeyDown' | 'aria-haspopup'>

interface IconButtonProps extends ButtonProps {
  icon: IconName
  /** Its name, and its tooltip. */
  label: string
  /** For a button that stays pressed. */
  pressed?: boolean
  /**
   * Left undefined, the attribute is absent, so a button that opens nothing isn't announced as
   * collapsed.
   */
  expanded?: boolean
  size?: 20 | 28 | 32
  round?: boolean
  onClick: NonNullable<ComponentProps<'button'>['onClick']>
}

/**
 * The icon's size for each button size: 28, the default, gets 18.
 */
const ICON_SIZE = { 20: 12, 28: 18, 32: 20 } as const

export const IconButton = ({ icon, label, pressed, expanded, size = 28, round, ...rest }: IconButtonProps) => (
  <button
    {...rest}
    type="button"
    className={css.button}
    data-size={size}
    data-round={round}
    title={label}
    aria-label={label}
    aria-pressed={pressed}
    aria-expanded={expanded}
  >
    <Icon name={icon} size={ICON_SIZE[size]} />
  </button>
)
