import { Button, Checkbox } from 'antd'
import { useFocusReturn } from '../../../shell/ui/floating/useFocusReturn'
import css from './sharing.module.css'

interface ShareToolbarProps {
  /** Keys of all that can be shared. */
  all: readonly string[]
  selected: ReadonlySet<string>
  onSelect: (keys: readonly string[]) => void
  onCancel: () => void
  onPreview: () => void
}

/** In the composer's place while answers are chosen for sharing. */
export function ShareToolbar({ all, selected, onSelect, onCancel, onPreview }: ShareToolbarProps) {
  useFocusReturn()
  const hasAll = all.length > 0 && all.every((key) => selected.has(key))
  return (
    <div
      role="toolbar"
      aria-label="分享选择"
      className={css.toolbar}
      onKeyDown={({ key }) => key === 'Escape' && onCancel()}
    >
      <Checkbox checked={hasAll} onChange={() => onSelect(hasAll ? [] : all)}>
        全选
      </Checkbox>
      <Button onClick={onCancel}>取消分享</Button>
      <Button type="primary" autoFocus disabled={selected.size === 0} onClick={onPreview}>
        预览
      </Button>
    </div>
  )
}
