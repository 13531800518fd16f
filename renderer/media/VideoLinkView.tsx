import { useCallback, useEffect, useRef, useState } from 'react'
import { loadable } from '../shell/loadable'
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
  const play = useCallback((): void => {
    const film = video.current
    // without an error the browser wants a gesture first: the film waits for one
    film?.play().catch(() => setPhase(film.error ? 'failed' : 'resting'))
  }, [])
  // Not by its event "canplay": that may come before the view is shown, and React drops it then.
  useEffect(play, [play])
  return (
    <FilmBox onClose={onClose}>
      {phase === 'loading' && <FilmLoading />}
      <video
        ref={video}
        src={loadable(vmProps.url)}
        className={css.player}
        onPlaying={() => setPhase('playing')}
        onPause={({ currentTarget }) => setPhase(currentTarget.error ? 'failed' : 'resting')} // a lost film is paused, too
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
                play()
              },
            }}
          />
        </div>
      )}
    </FilmBox>
  )
}
