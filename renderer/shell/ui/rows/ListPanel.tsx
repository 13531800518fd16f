import type { ReactNode } from 'react'
import { Icon } from '../marks/Icon'
import css from './ListPanel.module.css'
import { PanelHeader } from '../floating/PanelHeader'
import { SmallWindow } from '../floating/SmallWindow'

interface ListPanelProps {
  title: string
  /** The way to the whole list. */
  more?: { label: string; onClick: () => void }
  /** Its rows have no second line. */
  dense?: boolean
  children: ReactNode
  onClose: () => void
}

/** A small window beside the main one that lists the newest of something. */
export const ListPanel = ({ title, more, dense, children, onClose }: ListPanelProps) => (
  <SmallWindow label={title} header={<PanelHeader level={1} title={title} onClose={onClose} />} onClose={onClose}>
    <div className={css.list} data-dense={dense}>
      {children}
    </div>
    {more && (
      <button type="button" className={css.all} onClick={more.onClick}>
        <Icon name="space" size={16} />
        <span>{more.label}</span>
        <Icon name="chevron" size={16} />
      </button>
    )}
  </SmallWindow>
)
