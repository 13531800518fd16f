/*
 * One round button that sends a question or, while an answer is running, stops it. `answering`
 * outranks the other flags: it swaps label, icon and handler, and keeps the button enabled even
 * when `disabled` or `busy` is set.
 */
import { ArrowUpOutlined, LoadingOutlined } from '@ant-design/icons'
import { Button, Tooltip } from 'antd'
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
  // With both flags set, the stop mark shows and no spinner.
  const sending = busy && !answering
  const sendIcon = sending ? <LoadingOutlined /> : <ArrowUpOutlined />
  return (
    <Tooltip title={label}>
      <Button
        type="primary"
        shape="circle"
        aria-label={label}
        aria-busy={sending}
        disabled={!answering && (disabled || busy)}
        icon={answering ? <span aria-hidden="true" className={css.stop} /> : sendIcon}
        onClick={answering ? onStop : onSend}
      />
    </Tooltip>
  )
}
