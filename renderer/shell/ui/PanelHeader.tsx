import type { ReactNode } from 'react'
import { IconButton } from './IconButton'
import css from './PanelHeader.module.css'

interface PanelHeaderProps {
  title: string
  /** Buttons before the cross. */
  children?: ReactNode
  onClose?: () => void
  closeLabel?: string
  /** The user moves the window by it. */
  draggable?: boolean
}

/** Of side panels, popovers and small windows. */
export const PanelHeader = ({ title, children, onClose, closeLabel = '关闭', draggable = false }: PanelHeaderProps) => (
  <header className={css.header} data-draggable={draggable || undefined}>
    <h2 title={title}>{title}</h2>
    {children}
    {onClose && <IconButton icon="close" label={closeLabel} onClick={onClose} />}
  </header>
)
