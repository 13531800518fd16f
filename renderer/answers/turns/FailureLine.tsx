import { ExclamationCircleOutlined } from '@ant-design/icons'
import type { ReactNode } from 'react'
import css from './FailureLine.module.css'

/** Why there is no answer, or no more of it, and what can be done about it. */
export const FailureLine = ({ text, children }: { text: string; children?: ReactNode }) => (
  <div className={css.failure}>
    <ExclamationCircleOutlined aria-hidden />
    <span role="alert">{text}</span>
    {children}
  </div>
)

interface RetryWordProps {
  label?: string
  disabled?: boolean
  onClick: () => void
}

export const RetryWord = ({ label = '重新回答', disabled, onClick }: RetryWordProps) => (
  <button type="button" className={css.retry} disabled={disabled} onClick={onClick}>
    {label}
  </button>
)
