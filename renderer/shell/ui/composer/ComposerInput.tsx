import { type ComponentProps, type KeyboardEvent, useRef } from 'react'
import css from './ComposerInput.module.css'

interface ComposerInputProps extends Omit<ComponentProps<'textarea'>, 'onSubmit' | 'onKeyDown'> {
  /** Enter; with Shift or Control it begins a line. */
  onSubmit: () => void
  /** True: the key was meant for something else, such as a list above the text. */
  takesKey?: (key: string) => boolean
}

/** Where questions are typed. It grows with its text and keeps its own value, so that typing redraws nothing. */
export function ComposerInput({ onSubmit, takesKey, ...rest }: ComposerInputProps) {
  const isComposing = useRef(false)
  const handleKeyDown = (event: KeyboardEvent<HTMLTextAreaElement>): void => {
    if (event.nativeEvent.isComposing || isComposing.current || event.shiftKey || event.ctrlKey) return
    if (takesKey?.(event.key)) event.preventDefault()
    else if (event.key === 'Enter') {
      event.preventDefault()
      onSubmit()
    }
  }
  return (
    <textarea
      className={css.input}
      rows={1}
      dir="auto"
      {...rest}
      onKeyDown={handleKeyDown}
      onCompositionStart={() => (isComposing.current = true)}
      onCompositionEnd={() => (isComposing.current = false)}
    />
  )
}
