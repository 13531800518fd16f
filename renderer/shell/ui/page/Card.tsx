import type { ReactNode } from 'react'
import css from './Card.module.css'

interface CardProps {
  /** Makes the whole card one button: then it holds no other. */
  onPress?: () => void
  selected?: boolean
  disabled?: boolean
  /** A drawing that looks out of the lower right corner. */
  picture?: ReactNode
  className?: string
  children: ReactNode
}

export function Card({ onPress, selected, disabled, picture, className = '', children }: CardProps) {
  const content = (
    <>
      {children}
      {picture && (
        <span className={css.picture} aria-hidden="true">
          {picture}
        </span>
      )}
    </>
  )
  const look = `${css.card} ${picture ? css.pictured : ''} ${className}`.trim()
  if (!onPress) return <div className={look}>{content}</div>
  return (
    <button type="button" className={look} aria-pressed={selected} disabled={disabled} onClick={onPress}>
      {content}
    </button>
  )
}
