import { Button, Checkbox } from 'antd'
import type { NewLineTurn } from '../../../conversation'
import css from './sharing.module.css'

interface ShareToolbarProps {
  /** All that can be shared. */
  turns: readonly NewLineTurn[]
  selected: readonly NewLineTurn[]
  onSelect: (turns: readonly NewLineTurn[]) => void
  onCancel: () => void
  onPreview: () => void
}

/** In the composer's place while turns are chosen for sharing. */
export function ShareToolbar({ turns, selected, onSelect, onCancel, onPreview }: ShareToolbarProps) {
  const hasAll = turns.length > 0 && turns.every(({ key }) => selected.some((turn) => turn.key === key))
  return (
    <div role="toolbar" aria-label="分享选择" className={css.toolbar}>
      <Checkbox checked={hasAll} onChange={() => onSelect(hasAll ? [] : turns)}>
        全选
      </Checkbox>
      <Button onClick={onCancel}>取消分享</Button>
      <Button type="primary" disabled={selected.length === 0} onClick={onPreview}>
        预览
      </Button>
    </div>
  )
}
