import { type KeyboardEvent, useRef } from 'react'

export interface QuestionKeys {
  /** Enter; with Shift it begins a line, with Control one at the end of the text. */
  onSubmit: () => void
  /** True: the key was meant for something else, such as a list above the text. */
  takesKey?: (key: string) => boolean
  /** The keypad's Enter begins a line, too. */
  keypadBreaks?: boolean
}

/** The keys of whatever field a question is typed into. An Enter that ends the composition of a word sends nothing. */
export function useQuestionKeys({ onSubmit, takesKey, keypadBreaks = false }: QuestionKeys) {
  const isComposing = useRef(false)
  const handleKeyDown = (event: KeyboardEvent<HTMLElement>): void => {
    const { key, code, shiftKey, ctrlKey, currentTarget: field } = event
    if (event.nativeEvent.isComposing || isComposing.current || shiftKey) return
    if (ctrlKey) {
      if (key !== 'Enter' || !(field instanceof HTMLTextAreaElement) || field.readOnly) return
      event.preventDefault()
      field.setSelectionRange(field.value.length, field.value.length)
      // unlike a new value, this can be undone
      document.execCommand('insertText', false, '\n')
    } else if (takesKey?.(key)) event.preventDefault()
    else if (key === 'Enter' && !(keypadBreaks && code === 'NumpadEnter')) {
      event.preventDefault()
      onSubmit()
    }
  }
  return {
    onKeyDown: handleKeyDown,
    onCompositionStart: () => void (isComposing.current = true),
    onCompositionEnd: () => void (isComposing.current = false),
  }
}
