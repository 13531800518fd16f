import type { ReactNode } from 'react'
import { IconButton } from '../marks/IconButton'
import css from './PanelHeader.module.css'

interface PanelHeaderProps {
  title: string
  /** 1 in a window of its own. */
  level?: 1 | 2
  /** Buttons before the cross. */
  children?: ReactNode
  onClose?: () => void
  closeLabel?: string
  /** The user moves the window by it. */
  draggable?: boolean
}

/** Of side panels, popovers and small windows. */
export function PanelHeader(props: PanelHeaderProps) {
  const { title, level = 2, children, onClose, closeLabel = '关闭', draggable = false } = props
  const Heading = `h${level}` as const
  return (
    <header className={css.header} data-draggable={draggable || undefined}>
      <Heading title={title}>{title}</Heading>
      {children}
      {onClose && <IconButton icon="close" label={closeLabel} onClick={onClose} />}
    </header>
  )
}
