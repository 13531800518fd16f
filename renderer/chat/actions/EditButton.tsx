/*
 * Offers to open an answer in the editor. Media answers and stopped ones get no button at all,
 * while other unsuitable answers show a disabled one whose label says so.
 */
import { useAtomValue } from 'jotai'
import { ActionButton } from '../../answers'
import { type ChatAnswerRecord, isMediaAnswer, STOPPED } from '../../conversation'
import { isBotMode } from '../../conversationList'
import { eventBus } from '../../shell/eventBus'

interface EditButtonProps {
  answer: ChatAnswerRecord
  /** Opens the answer in the writing editor. */
  openVedrix: (answer: ChatAnswerRecord) => Promise<void>
}

/** Makes an answer a document. */
export function EditButton({ answer, openVedrix }: EditButtonProps) {
  const isWithAgent = useAtomValue(isBotMode)
  if (isMediaAnswer(answer) || answer.answerType === STOPPED) return null
  // One of the three is enough: an answer of type mix, protocol type 1, or agent mode, which bars
  // editing whatever the answer is.
  const isRefused = answer.type === 'mix' || answer.protocolType === 1 || isWithAgent
  return (
    <ActionButton
      action="edit"
      label={isRefused ? '暂不支持编辑' : '编辑'}
      disabled={isRefused}
      onClick={() => {
        // Sent before the editor opens, so that the request to stop the sound doesn't wait for
        // openVedrix.
        eventBus.emit('stopAudio')
        void openVedrix(answer)
      }}
    />
  )
}
