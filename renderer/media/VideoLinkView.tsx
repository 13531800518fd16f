import { useState, useRef } from 'react'
import { StateNotice } from '../shell/ui/page/StateNotice'
import { Icon } from '../shell/ui/marks/Icon'
import { FilmBox, FilmLoading } from './FilmBox'
import css from './films.module.css'

interface VideoLinkViewProps {
  vmProps: { url: string }
  onClose: () => void
}

type Phase = 'loading' | 'playing' | 'resting' | 'failed'

/** Plays the film of an address. */
export function VideoLinkView({ vmProps, onClose }: VideoLinkViewProps) {
  const video = useRef<HTMLVideoElement>(null)
  const [phase, setPhase] = useState<Phase>('loading')
  // a browser that wants a gesture first refuses: the film waits for one
  const play = (): void => void video.current?.play().catch(() => setPhase('resting'))
  return (
    <FilmBox onClose={onClose}>
      {phase === 'loading' && <FilmLoading />}
      <video
        ref={video}
        src={vmProps.url}
        className={css.player}
        onCanPlay={() => phase === 'loading' && play()}
        onPlaying={() => setPhase('playing')}
        onEnded={() => setPhase('resting')}
        onError={() => setPhase('failed')}
      />
      {phase === 'resting' && (
        <button type="button" className={css.again} aria-label="重新播放" autoFocus onClick={play}>
          <Icon name="play" size={32} />
        </button>
      )}
      {phase === 'failed' && (
        <div className={css.unreachable}>
          <StateNotice
            kind="failed"
            title="视频没能打开"
            action={{
              label: '重试',
              onClick: () => {
                setPhase('loading')
                video.current?.load()
              },
            }}
          />
        </div>
      )}
    </FilmBox>
  )
}
