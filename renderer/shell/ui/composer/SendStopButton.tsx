/*
 * A plain button that sends, shows a spinner while sending, and turns into a stop button during an
 * answer. Stopping stays possible whatever `disabled` and `busy` say, since both count only while
 * nothing is being answered.
 */
import { LoadingOutlined } from '@ant-design/icons'
import { Icon } from '../marks/Icon'
import css from './SendStopButton.module.css'

interface SendStopButtonProps {
  answering: boolean
  /** Sending has begun and not ended yet. */
  busy?: boolean
  disabled?: boolean
  /** What it does, in the words of its place. */
  texts?: { send: string; stop: string }
  onSend: () => void
  onStop: () => void
}

/**
 * Used only when `texts` is absent; the two aren't merged, so a caller has to give both words.
 */
const TEXTS = { send: '发送', stop: '停止生成' }

export function SendStopButton(props: SendStopButtonProps) {
  const { answering, busy = false, disabled = false, texts = TEXTS, onSend, onStop } = props
  const label = answering ? texts.stop : texts.send
  const sending = busy && !answering
  const sendIcon = sending ? <LoadingOutlined /> : <Icon name="up" size={18} />
  return (
    <button
      type="button"
      className={css.button}
      title={label}
      aria-label={label}
      aria-busy={sending}
      disabled={!answering && (disabled || busy)}
      onClick={answering ? onStop : onSend}
    >
      {answering ? <span aria-hidden="true" className={css.stop} /> : sendIcon}
    </button>
  )
}
