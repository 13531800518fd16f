import { useAtomValue } from 'jotai'
import { SendStopButton } from '../../shell/ui/composer/SendStopButton'
import { isReadyAtom } from './attachments'

interface SendControlProps {
  isAnswering: boolean
  isBusy: boolean
  isLocked: boolean
  onSend: () => void
  onStop: () => void
}

/** Apart from the composer, so that only the button follows the typed text. */
export function SendControl({ isAnswering, isBusy, isLocked, onSend, onStop }: SendControlProps) {
  const isReady = useAtomValue(isReadyAtom)
  return (
    <SendStopButton
      answering={isAnswering}
      busy={isBusy}
      disabled={isLocked || !isReady}
      onSend={onSend}
      onStop={onStop}
    />
  )
}
