/*
 * Shows a spoken answer as a button with a row of bars, or a notice while the answer is still
 * being made. Which answer plays is kept outside, in the shared state of `spokenAnswer`; the
 * component only compares ids and starts or stops the playing.
 */
import { IconButton } from '../../shell/ui/IconButton'
import { Running } from '../process/Running'
import type { ChatAnswerRecord } from '../records'
import { firstText } from '../values'
import css from './media.module.css'
import { playSpokenAnswer, stopSpokenAnswer, useSpokenAnswer } from './spokenAnswer'

const BARS = 24

/** Plays an answer that is sound. */
export function MultiAudioPlayer({ answer, running }: { answer: ChatAnswerRecord; running: boolean }) {
  const sid = firstText(answer.sid)
  // An answer without an id never counts as playing, even if `playSid` is empty too.
  const isPlaying = useSpokenAnswer(({ playSid }) => sid !== '' && playSid === sid)
  if (running) {
    return (
      <p className={css.spoken}>
        <Running>正在生成语音</Running>
      </p>
    )
  }
  return (
    <div className={css.spoken}>
      <IconButton
        icon={isPlaying ? 'pause' : 'play'}
        label={isPlaying ? '停止播放' : '播放'}
        size={32}
        onClick={() => (isPlaying ? stopSpokenAnswer() : void playSpokenAnswer(answer))}
      />
      <span className={css.wave} data-playing={isPlaying} aria-hidden="true">
        {Array.from({ length: BARS }, (_, index) => (
          <i key={index} />
        ))}
      </span>
    </div>
  )
}
