/*
 * Draws options as a radio group in which the caller holds the chosen value. A click or an arrow
 * key reports the new value through `onChange`, and the chips change when `value` comes back. The
 * group is a single stop for Tab; within it the arrow keys move the focus and the choice together.
 */
import { useRef, type KeyboardEvent } from 'react'
import css from './Chips.module.css'

interface ChipsProps<Value extends string | number> {
  /** What is chosen here. */
  label: string
  options: readonly {
    value: Value
    label: string
    /** A dot: something there waits to be seen. */
    isNew?: boolean
  }[]
  value: Value | undefined
  onChange: (value: Value) => void
  /** One line that scrolls sideways instead of several. */
  scrolling?: boolean
}

const STEPS: Readonly<Record<string, number>> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 }

/** Categories and filters, of which one holds. The arrow keys choose. */
export function Chips<Value extends string | number>(props: ChipsProps<Value>) {
  const { label, options, value, onChange, scrolling = false } = props
  const group = useRef<HTMLDivElement>(null)
  // -1 when `value` matches no option. No chip is checked then, but the first one stays reachable
  // by Tab.
  const chosen = options.findIndex((option) => option.value === value)

  const handleKeyDown = (event: KeyboardEvent): void => {
    const step = STEPS[event.key]
    if (!step || options.length === 0) return
    event.preventDefault()
    // Wraps at both ends: with four options, arrow left on the first gives (0 - 1 + 4) % 4 = 3.
    // Adding the length keeps the remainder from being negative.
    const next = (Math.max(chosen, 0) + step + options.length) % options.length
    // Relies on the buttons being the group's only children, in the order of `options`.
    const button = group.current?.children[next]
    if (button instanceof HTMLElement) button.focus()
    if (options[next]) onChange(options[next].value)
  }
  return (
    <div
      ref={group}
      role="radiogroup"
      aria-label={label}
      className={scrolling ? css.line : css.chips}
      onKeyDown={handleKeyDown}
    >
      {options.map((option, index) => (
        <button
          key={option.value}
          type="button"
          role="radio"
          aria-checked={index === chosen}
          tabIndex={index === Math.max(chosen, 0) ? 0 : -1}
          onClick={() => onChange(option.value)}
        >
          {option.label}
          {option.isNew && <i className={css.dot} role="img" aria-label="有更新" />}
        </button>
      ))}
    </div>
  )
}
