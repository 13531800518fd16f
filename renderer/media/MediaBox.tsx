import { createContext, type ReactNode, useContext, useEffect, useRef } from 'react'
import { useFirstFocus } from './useFirstFocus'
import { IconButton } from '../shell/ui/marks/IconButton'
import { holdConversation, useHold } from '../shell/useHold'
import css from './MediaBox.module.css'

/** Tells the dialog around a box whether the box holds work. */
export const HoldsWorkContext = createContext<(holdsWork: boolean) => void>(() => {})

interface MediaBoxProps {
  title: ReactNode
  size: 'form' | 'wide'
  /** Something was written or chosen in it: only its buttons close it, and the host asks before the page ends. */
  holdsWork?: boolean
  onClose: () => void
  children: ReactNode
  /** Its buttons, the main one last. */
  footer?: ReactNode
}

/** The frame of what is done with films and books. */
export function MediaBox({ title, size, holdsWork = false, onClose, children, footer }: MediaBoxProps) {
  const view = useRef<HTMLElement>(null)
  useFirstFocus(view)
  useHold(holdsWork, holdConversation)
  const tellDialog = useContext(HoldsWorkContext)
  useEffect(() => {
    tellDialog(holdsWork)
    return () => tellDialog(false)
  }, [holdsWork, tellDialog])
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
