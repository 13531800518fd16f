import { useEffect, useState } from 'react'
import { type ChatAnswerRecord, firstText } from '../../conversation'
import { eventBus } from '../../shell/eventBus'
import { IconButton } from '../../shell/ui/marks/IconButton'
import { Running } from '../process/Running'
import css from './media.module.css'
import { playSpokenAnswer, stopSpokenAnswer, useSpokenAnswer } from './spokenAnswer'

const BARS = 24

interface MultiAudioPlayerProps {
  answer: ChatAnswerRecord
  /** More of the answer is coming. */
  running: boolean
}

/** Plays an answer that is sound; one that is still coming plays as soon as it is there, if the user wants it. */
export function MultiAudioPlayer({ answer, running }: MultiAudioPlayerProps) {
  const sid = firstText(answer.sid)
  const isPlaying = useSpokenAnswer(({ playSid }) => sid !== '' && playSid === sid)
  const [isAwaited, setAwaited] = useAwaited(answer, running)
  if (running) {
    return (
      <div className={css.spoken}>
        <IconButton
          icon={isAwaited ? 'pause' : 'play'}
          label={isAwaited ? '生成后不播放' : '生成后播放'}
          size={32}
          onClick={() => setAwaited(!isAwaited)}
        />
        <Running>{isAwaited ? '正在生成语音，好了就播放' : '正在生成语音'}</Running>
      </div>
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

/** Whether the answer shall play once it is whole. Another sound that begins meanwhile is preferred. */
function useAwaited(answer: ChatAnswerRecord, running: boolean) {
  const [isAwaited, setAwaited] = useState(false)
  useEffect(() => (isAwaited ? eventBus.on('stopAudio', () => setAwaited(false)) : undefined), [isAwaited])
  useEffect(() => {
    // one that broke off has no number
    if (isAwaited && !running && firstText(answer.sid)) void playSpokenAnswer(answer).finally(() => setAwaited(false))
  }, [isAwaited, running, answer])
  return [isAwaited, setAwaited] as const
}
