/*
 * Shows up to two buttons for an answer, depending on the answer itself and on the bot details in
 * the store. One shares a film, the other opens a modal that receives the answer.
 */
import { ActionButton, type AnswerPartProps } from '../answers'
import { isFilm } from '../conversation'
import { useBotStore } from '../conversationList'
import { Icon } from '../shell/ui/marks/Icon'
import { changeMultiModeModalInfo } from './state'

/** Links to films, and films made of wishes. */
export function FilmActions({ answer, session }: AnswerPartProps) {
  const channel = useBotStore(({ botDetailInfo }) => botDetailInfo?.channel)
  const isWorkflow = useBotStore(({ botDetailInfo }) => botDetailInfo?.version === 2)
  // Imported on click, so the buttons can show before the sharing code is loaded.
  const share = async (): Promise<void> => (await import('./shareVideo')).shareVideo(answer)
  // An answer without a type counts as text.
  const isText = !answer.type || answer.type === 'text'
  return (
    <>
      {isFilm(answer) && !isWorkflow && <ActionButton action="share" label="分享视频" onClick={() => void share()} />}
      {channel === 'wish' && isText && answer.sid && session && (
        <ActionButton
          icon={<Icon name="film" size={18} />}
          label="生成视频"
          onClick={() => changeMultiModeModalInfo({ type: 'video-to-text-modal', modalInfo: { answerObj: answer } })}
        />
      )}
    </>
  )
}
