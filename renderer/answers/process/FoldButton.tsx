import type { ReactNode } from 'react'
import { Icon } from '../../shell/ui/marks/Icon'
import css from './FoldButton.module.css'

interface FoldButtonProps {
  isOpen: boolean
  onToggle: () => void
  children: ReactNode
}

/** A quiet line with an arrow that unfolds what stands below it. */
export const FoldButton = ({ isOpen, onToggle, children }: FoldButtonProps) => (
  <button type="button" className={css.fold} aria-expanded={isOpen} onClick={onToggle}>
    {children}
    <Icon name="chevron" size={16} />
  </button>
)
