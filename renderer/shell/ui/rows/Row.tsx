import type { MouseEvent, ReactNode } from 'react'
import css from './Row.module.css'

interface RowProps {
  /** Before the name, with a life of its own: the box that ticks the row. */
  before?: ReactNode
  /** 20 to 28 px. */
  icon?: ReactNode
  title: ReactNode
  note?: ReactNode
  /** Control or date at the right. */
  end?: ReactNode
  /** Small buttons, at most two: in a list of free rows they appear under pointer and focus. */
  actions?: ReactNode
  selected?: boolean
  onOpen?: () => void
  /** A right click or the menu key asks for the row's own menu at this place. */
  onMenu?: (place: { x: number; y: number }) => void
}

/** One thing with its name: a setting or a download in a `RowGroup`, a file or a conversation in a `RowList`. */
export function Row({ before, icon, title, note, end, actions, selected, onOpen, onMenu }: RowProps) {
  const handleMenu = (event: MouseEvent): void => {
    event.preventDefault()
    onMenu?.({ x: event.clientX, y: event.clientY })
  }
  const name = (
    <>
      {icon && <span className={css.icon}>{icon}</span>}
      <span className={css.text}>
        <span className={css.title}>{title}</span>
        {note && <span className={css.note}>{note}</span>}
      </span>
    </>
  )
  return (
    <li className={css.row} data-selected={selected || undefined} onContextMenu={onMenu && handleMenu}>
      {before && <span className={css.before}>{before}</span>}
      {onOpen ? (
        <button type="button" className={css.name} aria-current={selected || undefined} onClick={onOpen}>
          {name}
        </button>
      ) : (
        <span className={css.name}>{name}</span>
      )}
      {actions && <span className={css.actions}>{actions}</span>}
      {end && <span className={css.end}>{end}</span>}
    </li>
  )
}

/** Rows with a border around all and lines between. */
export const RowGroup = ({ label, children }: { label?: string; children: ReactNode }) => (
  <ul className={css.group} aria-label={label}>
    {children}
  </ul>
)

/** Free rows without lines. */
export const RowList = ({ label, children }: { label?: string; children: ReactNode }) => (
  <ul className={css.list} aria-label={label}>
    {children}
  </ul>
)
