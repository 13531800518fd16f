import type { ComponentProps } from 'react'
import css from './ComposerInput.module.css'
import { type QuestionKeys, useQuestionKeys } from './useQuestionKeys'

type ComposerInputProps = QuestionKeys & Omit<ComponentProps<'textarea'>, 'onSubmit' | 'onKeyDown'>

/** Where questions are typed. It grows with its text and keeps its own value, so that typing redraws nothing. */
export function ComposerInput({ onSubmit, takesKey, keypadBreaks, ...rest }: ComposerInputProps) {
  const keys = useQuestionKeys({ onSubmit, takesKey, keypadBreaks })
  return <textarea className={css.input} rows={1} dir="auto" {...rest} {...keys} />
}
