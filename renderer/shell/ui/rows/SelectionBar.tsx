import type { ReactNode } from 'react'
import { IconButton } from '../marks/IconButton'
import css from './SelectionBar.module.css'

interface SelectionBarProps {
  /** What is ticked: "所选文件". */
  label: string
  count: number
  /** What can be done with all of it. */
  children: ReactNode
  onEnd: () => void
}

/** Floats over the end of a list while some of its rows are ticked. The column around both is a flex column. */
export const SelectionBar = ({ label, count, children, onEnd }: SelectionBarProps) => (
  <div role="toolbar" aria-label={label} className={css.bar}>
    <span role="status">已选 {count} 个</span>
    {children}
    <IconButton icon="close" label="取消选择" onClick={onEnd} />
  </div>
)
