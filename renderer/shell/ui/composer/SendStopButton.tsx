import { LoadingOutlined } from '@ant-design/icons'
import { Icon } from '../marks/Icon'
import css from './SendStopButton.module.css'

interface SendStopButtonProps {
  answering: boolean
  /** Sending has begun and not ended yet. */
  busy?: boolean
  disabled?: boolean
  onSend: () => void
  onStop: () => void
}

export function SendStopButton({ answering, busy = false, disabled = false, onSend, onStop }: SendStopButtonProps) {
  const label = answering ? '停止生成' : '发送'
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
