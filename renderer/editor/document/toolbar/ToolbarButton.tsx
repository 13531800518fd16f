import type { ComponentProps } from 'react'
import { Icon, type IconName } from '../../../shell/ui/marks/Icon'
import css from './toolbar.module.css'

export type ButtonSize = 'xxs' | 'xs'

interface ToolbarButtonProps extends Pick<
  ComponentProps<'button'>,
  'ref' | 'disabled' | 'onClick' | 'children' | 'aria-haspopup' | 'aria-expanded'
> {
  isActive?: boolean
  className?: string
  /** Its name, and the tooltip of a button without a text. */
  title: string
  buttonSize?: ButtonSize
  icon?: IconName
  text?: string
  /** "node": a row in a menu. */
  toolType?: 'button' | 'node'
}

/** The one button of every toolbar and menu of the editor. A press leaves the selection as it is. */
export function ToolbarButton({
  isActive,
  className = '',
  title,
  buttonSize = 'xs',
  icon,
  text,
  toolType = 'button',
  children,
  ...rest
}: ToolbarButtonProps) {
  const isRow = toolType === 'node'
  return (
    <button
      {...rest}
      type="button"
      className={`${isRow ? css.row : css.button} ${className}`}
      data-size={buttonSize}
      title={isRow || text ? undefined : title}
      aria-label={title}
      aria-pressed={isRow ? undefined : isActive}
      onMouseDown={(event) => event.preventDefault()}
    >
      {icon && <Icon name={icon} size={buttonSize === 'xxs' && !isRow ? 14 : 16} />}
      {children}
      {isRow ? title : text}
    </button>
  )
}
