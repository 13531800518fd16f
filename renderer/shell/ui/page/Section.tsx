import { useId, type ReactNode } from 'react'
import css from './Section.module.css'

interface SectionProps {
  /** One or two words. */
  title: string
  /** Stands at the right; a plain button becomes an underlined word. */
  action?: ReactNode
  children: ReactNode
}

export function Section({ title, action, children }: SectionProps) {
  const id = useId()
  return (
    <section className={css.section} aria-labelledby={id}>
      <header>
        <h2 id={id}>{title}</h2>
        {action}
      </header>
      {children}
    </section>
  )
}
