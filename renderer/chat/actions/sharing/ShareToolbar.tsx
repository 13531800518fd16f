/*
 * Draws the bar for choosing answers, with a box for all, a way out and one main action. It keeps
 * no state: the caller passes the chosen keys and gets a whole new list back. Whether
 * `onCreateBook` is given switches the labels and what the main button does.
 */
import { Button, Checkbox } from 'antd'
import { takeEscape } from '../../../shell/ui/floating/takeEscape'
import { useFocusReturn } from '../../../shell/ui/floating/useFocusReturn'
import css from './sharing.module.css'

interface ShareToolbarProps {
  /** Keys of all that can be shared. */
  all: readonly string[]
  /**
   * The main button needs at least one key in here.
   */
  selected: ReadonlySet<string>
  onSelect: (keys: readonly string[]) => void
  onCancel: () => void
  onPreview: () => void
  /** The answers become a picture book instead. */
  onCreateBook?: () => void
}

/** In the composer's place while answers are chosen for sharing. */
export function ShareToolbar(props: ShareToolbarProps) {
  const { all, selected, onSelect, onCancel, onPreview, onCreateBook } = props
  useFocusReturn()
  // `every` is true for an empty list, so without the test of the length the box would be ticked
  // when there is nothing to choose.
  const hasAll = all.length > 0 && all.every((key) => selected.has(key))
  return (
    <div
      role="toolbar"
      aria-label={onCreateBook ? '绘本选择' : '分享选择'}
      className={css.toolbar}
      onKeyDown={(event) => takeEscape(event) && onCancel()}
    >
      <Checkbox checked={hasAll} onChange={() => onSelect(hasAll ? [] : all)}>
        全选
      </Checkbox>
      <p>{onCreateBook && '请选择您想生成绘本的图文'}</p>
      <Button onClick={onCancel}>{onCreateBook ? '取消' : '取消分享'}</Button>
      <Button type="primary" autoFocus disabled={selected.size === 0} onClick={onCreateBook ?? onPreview}>
        {onCreateBook ? '生成绘本' : '预览'}
      </Button>
    </div>
  )
}
