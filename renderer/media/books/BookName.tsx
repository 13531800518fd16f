import { Input } from 'antd'
import { useState } from 'react'
import { IconButton } from '../../shell/ui/marks/IconButton'
import css from './books.module.css'

interface BookNameProps {
  name: string
  /** Told once, and only of another name that isn't empty. */
  onRename: (name: string) => void
  /** It is being saved: another name would come too late. */
  isFixed?: boolean
}

/** A name that can be changed in its place: Enter or leaving it keeps the new one, Escape the old one. */
export function BookName({ name, onRename, isFixed }: BookNameProps) {
  const [draft, setDraft] = useState<string>()
  if (draft === undefined) {
    return (
      <span className={css.name}>
        <span title={name}>{name}</span>
        <IconButton icon="edit" label={`重命名${name}`} disabled={isFixed} onClick={() => setDraft(name)} />
      </span>
    )
  }
  const keep = (): void => {
    const next = draft.trim()
    setDraft(undefined)
    if (next && next !== name) onRename(next)
  }
  return (
    <Input
      autoFocus
      aria-label="绘本名称"
      value={draft}
      onFocus={({ target }) => target.select()}
      onChange={({ target }) => setDraft(target.value)}
      // the field goes with it, and leaving it then tells nothing more
      onPressEnter={({ nativeEvent, currentTarget }) => !nativeEvent.isComposing && currentTarget.blur()}
      // whoever looks at another window goes on here afterwards: the field is still the active one
      onBlur={({ target }) => document.activeElement !== target && keep()}
      onKeyDown={(event) => {
        if (event.key !== 'Escape') return
        event.stopPropagation() // the dialog stays
        setDraft(undefined)
      }}
    />
  )
}
