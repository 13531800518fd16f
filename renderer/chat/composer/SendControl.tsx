import { atom, useAtomValue } from 'jotai'
import { questionAtom } from '../../conversation'
import { SendStopButton } from '../../shell/ui/composer/SendStopButton'
import { uploadStateAtom } from './attachments'

interface SendControlProps {
  isAnswering: boolean
  isBusy: boolean
  isLocked: boolean
  onSend: () => void
  onStop: () => void
}

const isReadyAtom = atom((get) => {
  const question = get(questionAtom)
  const { isUploading, hasFailed } = get(uploadStateAtom)
  return question.trim() !== '' && !isUploading && !hasFailed
})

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
