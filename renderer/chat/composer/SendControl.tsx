import { atom, useAtomValue } from 'jotai'
import { questionAtom } from '../../conversation'
import { SendStopButton } from '../../shell/ui/composer/SendStopButton'
import { hasPicturesAtom, needsNoWordsAtom, uploadStateAtom } from './attachments'

interface SendControlProps {
  isAnswering: boolean
  isBusy: boolean
  isLocked: boolean
  onSend: () => void
  onStop: () => void
}

const isReadyAtom = atom((get) => {
  const isFilled = get(questionAtom).trim() !== '' || get(hasPicturesAtom) || get(needsNoWordsAtom)
  const { isUploading, hasFailed } = get(uploadStateAtom)
  return isFilled && !isUploading && !hasFailed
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
