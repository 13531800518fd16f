import type { ReactNode } from 'react'
import css from './PageHeader.module.css'

interface PageHeaderProps {
  /** The page's name. The title bar shows it already; a window without one draws it. */
  title: string
  drawn?: boolean
  /** Controls in a row. */
  children?: ReactNode
}

export const PageHeader = ({ title, drawn = false, children }: PageHeaderProps) => (
  <header className={css.header}>
    <h1 className={drawn ? css.title : 'visually-hidden'}>{title}</h1>
    {children}
  </header>
)
