import { type SyntheticEvent, useEffect, useRef, useState } from 'react'

/** Milliseconds. */
export interface TimeRange {
  bg: number
  ed: number
}

const SPEEDS = [1, 1.5, 2]

/** Seconds as "mm:ss"; hours aren't shown. */
export const clock = (seconds: number): string =>
  [Math.floor(seconds / 60) % 60, Math.floor(seconds) % 60].map((part) => String(part).padStart(2, '0')).join(':')

/** Keeps a recording or a film within the cited span: at its end it goes back to its beginning and rests. */
export function useRange<T extends HTMLMediaElement>(range?: TimeRange) {
  const media = useRef<T>(null)
  const [time, setTime] = useState({ current: 0, total: 0 })
  const [playing, setPlaying] = useState(false)
  const [speed, setSpeed] = useState(1)
  const [failed, setFailed] = useState(false)
  // React drops the events that came before the element was shown, so it loads once more.
  useEffect(() => media.current?.load(), [])

  const readTime = ({ currentTarget }: SyntheticEvent<T>): void => {
    const { currentTime, duration, paused, ended } = currentTarget
    // a span may end a little after the recording
    if (range && (ended || (currentTime * 1000 >= range.ed && !paused))) {
      currentTarget.pause()
      currentTarget.currentTime = range.bg / 1000
    }
    setTime({ current: currentTime, total: Number.isFinite(duration) ? duration : 0 })
  }
  return {
    time,
    playing,
    speed,
    failed,
    toggle: () => {
      const { current } = media
      if (current?.paused) current.play().catch(() => setFailed(current.error !== null))
      else current?.pause()
    },
    nextSpeed: () => {
      const next = SPEEDS[(SPEEDS.indexOf(speed) + 1) % SPEEDS.length] ?? 1
      // what is loaded again begins with the default
      if (media.current) media.current.playbackRate = media.current.defaultPlaybackRate = next
      setSpeed(next)
    },
    reload: () => {
      setFailed(false)
      media.current?.load()
    },
    /** For the element. */
    props: {
      ref: media,
      preload: 'metadata',
      onLoadedMetadata: (event: SyntheticEvent<T>) => {
        if (range) event.currentTarget.currentTime = range.bg / 1000
        readTime(event)
      },
      onTimeUpdate: readTime,
      onPlay: () => setPlaying(true),
      onPause: () => setPlaying(false),
      onError: () => setFailed(true),
    },
  }
}
