/*
 * Draws a search input whose text the caller holds, with a button that empties it while there is
 * text. Typing, Escape and that button all report through `onChange`; arrow down hands over to the
 * caller through `onLeave`.
 */
import { useRef, type KeyboardEvent, type Ref } from 'react'
import { Icon } from '../marks/Icon'
import { IconButton } from '../marks/IconButton'
import css from './SearchField.module.css'

interface SearchFieldProps {
  ref?: Ref<HTMLInputElement>
  /** Its name, and its hint while it is empty. */
  label: string
  value: string
  /** At each key: searching needs no button. */
  onChange: (value: string) => void
  /** Arrow down: into the results. */
  onLeave?: () => void
  className?: string
}

export function SearchField({ ref, label, value, onChange, onLeave, className = '' }: SearchFieldProps) {
  // The input's own ref belongs to the caller, so the input is found through the label around it.
  const field = useRef<HTMLLabelElement>(null)
  const empty = (): void => {
    onChange('')
    // The pressed button vanishes with the text and would take the focus with it.
    field.current?.querySelector('input')?.focus()
  }
  const handleKeyDown = (event: KeyboardEvent): void => {
    // While an input method composes, Escape and the arrows belong to its list of candidates.
    if (event.nativeEvent.isComposing) return
    // In an empty field Escape goes on to what surrounds it.
    if (event.key === 'Escape' && value) {
      event.preventDefault()
      event.stopPropagation() // the window around it stays open
      onChange('')
    }
    if (event.key === 'ArrowDown' && onLeave) {
      event.preventDefault()
      onLeave()
    }
  }
  return (
    <label ref={field} className={`${css.search} ${className}`.trim()}>
      <Icon name="search" size={16} />
      <input
        ref={ref}
        type="text"
        role="searchbox"
        aria-label={label}
        placeholder={label}
        value={value}
        onChange={({ target }) => onChange(target.value)}
        onKeyDown={handleKeyDown}
      />
      {value && <IconButton icon="close" label="清除" onClick={empty} />}
    </label>
  )
}
