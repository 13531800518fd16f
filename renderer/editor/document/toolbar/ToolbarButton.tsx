import type { ComponentProps, ReactNode } from 'react'
import { Icon, type IconName } from '../../../shell/ui/marks/Icon'
import css from './toolbar.module.css'

export type ButtonSize = 'xxs' | 'xs'

type ButtonProps = Pick<ComponentProps<'button'>, 'ref' | 'disabled' | 'onClick' | 'aria-haspopup' | 'aria-expanded'>

export interface ToolbarButtonProps extends ButtonProps {
  isActive?: boolean
  className?: string
  /** Its name, and the tooltip of a button without a text. */
  title: string
  buttonSize?: ButtonSize
  icon?: IconName
  text?: string
  /** A second line in a menu. */
  description?: string
  /** "node": a row in a menu. */
  toolType?: 'button' | 'node'
  /** Drawn in place of an icon. */
  children?: ReactNode
}

/** The one button of every toolbar and menu of the editor. A press leaves the selection as it is. */
export function ToolbarButton(props: ToolbarButtonProps) {
  const {
    isActive,
    className = '',
    title,
    buttonSize = 'xs',
    icon,
    text,
    description,
    toolType,
    children,
    ...rest
  } = props
  const isRow = toolType === 'node'
  return (
    <button
      {...rest}
      type="button"
      className={`${isRow ? css.row : css.button} ${className}`}
      data-size={buttonSize}
      title={isRow || text ? undefined : title}
      aria-label={title}
      role={isRow ? 'menuitemcheckbox' : undefined}
      aria-checked={isRow ? (isActive ?? false) : undefined}
      aria-pressed={isRow ? undefined : isActive}
      onMouseDown={(event) => event.preventDefault()}
    >
      {icon && <Icon name={icon} size={buttonSize === 'xxs' && !isRow ? 14 : 16} />}
      {children}
      {isRow ? (
        <span>
          {title}
          {description && <small>{description}</small>}
        </span>
      ) : (
        text
      )}
    </button>
  )
}

export const Separator = () => <i className={css.separator} role="separator" />
