import type { ReactNode } from 'react'
import { Icon } from '../shell/ui/marks/Icon'
import css from './Chevron.module.css'

/** At the end of a row that leads elsewhere. */
export const Chevron = ({ children }: { children?: ReactNode }) => (
  <span className={css.chevron}>
    {children}
    <Icon name="chevron" size={16} />
  </span>
)
