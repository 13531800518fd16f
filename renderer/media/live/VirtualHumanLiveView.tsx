/*
 * Puts a LiveFilm into a dialog and shows what its phase calls for: a loading cover, a still
 * picture beneath the video, or a notice with a retry. Person creates the film in an effect,
 * because it needs the mounted element to play in, and closes it in the cleanup. Loading follows
 * the phase store.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useStore } from 'zustand'
import { type ChatAnswerRecord, pictureOfAnswer } from '../../conversation'
import { StateNotice } from '../../shell/ui/page/StateNotice'
import { FilmBox, FilmLoading } from '../FilmBox'
import { LiveFilm } from './LiveFilm'
import css from '../films.module.css'

interface VirtualHumanLiveViewProps {
  vmProps: ChatAnswerRecord
  onClose: () => void
}

/** The person of an answer's film, live. When they have finished, the dialog closes. */
export function VirtualHumanLiveView({ vmProps, onClose }: VirtualHumanLiveViewProps) {
  // Serves as the key of Person, so a retry mounts a new one: the old film is closed and a fresh
  // one starts from loading.
  const [attempt, setAttempt] = useState(0)
  return (
    <FilmBox onClose={onClose}>
      <Person key={attempt} answer={vmProps} onEnd={onClose} onRetry={() => setAttempt(attempt + 1)} />
    </FilmBox>
  )
}

interface PersonProps {
  answer: ChatAnswerRecord
  onEnd: () => void
  onRetry: () => void
}

function Person({ answer, onEnd, onRetry }: PersonProps) {
  const place = useRef<HTMLDivElement>(null)
  const [film, setFilm] = useState<LiveFilm>()
  // Keeps onEnd out of the effect's dependencies. Otherwise a parent that passes a new function on
  // rendering would restart the film.
  const end = useEffectEvent(onEnd)
  useEffect(() => {
    if (!place.current) return
    const opened = new LiveFilm(answer, place.current, () => end())
    setFilm(opened)
    void opened.play()
    return () => opened.close()
  }, [answer])
  return (
    <>
      {film && <Loading film={film} cover={pictureOfAnswer(answer)} onRetry={onRetry} />}
      <div ref={place} id="virtualman-live" className={css.player} />
    </>
  )
}

function Loading({ film, cover, onRetry }: { film: LiveFilm; cover: string; onRetry: () => void }) {
  const phase = useStore(film.phase)
  // beneath the film, whose first picture may take a moment longer
  if (phase === 'playing') return cover ? <img src={cover} alt="" className={css.still} /> : null
  if (phase === 'loading') return <FilmLoading cover={cover} />
  return (
    <div className={css.unreachable}>
      <StateNotice kind="failed" title="视频没能打开" action={{ label: '重试', onClick: onRetry }} />
    </div>
  )
}
