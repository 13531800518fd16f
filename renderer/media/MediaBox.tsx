import { type ReactNode, useRef } from 'react'
import { useFirstFocus } from './useFirstFocus'
import { IconButton } from '../shell/ui/marks/IconButton'
import css from './MediaBox.module.css'

interface MediaBoxProps {
  title: ReactNode
  size: 'form' | 'wide'
  onClose: () => void
  children: ReactNode
  /** Its buttons, the main one last. */
  footer?: ReactNode
}

/** The frame of what is done with films and books. */
export function MediaBox({ title, size, onClose, children, footer }: MediaBoxProps) {
  const view = useRef<HTMLElement>(null)
  useFirstFocus(view)
  return (
    <section ref={view} tabIndex={-1} className={css.box} data-size={size}>
      <header className={css.header}>
        <h2>{title}</h2>
        <IconButton icon="close" label="关闭" onClick={onClose} />
      </header>
      <div className={css.body}>{children}</div>
      {footer && <footer className={css.footer}>{footer}</footer>}
    </section>
  )
}
