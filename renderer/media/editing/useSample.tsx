import { useRef, useState } from 'react'
import { isWebAddress } from '../../shell/openLink'
import { popups } from '../../shell/popups'

/** Plays one sample at a time; the one that plays can be stopped. Its element belongs into the page. */
export function useSample() {
  const audio = useRef<HTMLAudioElement>(null)
  const [playing, setPlaying] = useState('')
  const toggle = (address: string): void => {
    const { current } = audio
    if (!current || !isWebAddress(address)) return
    if (playing === address) return current.pause()
    setPlaying(address)
    current.src = address
    current.play().catch((error: unknown) => {
      // another sample took its place
      if (error instanceof DOMException && error.name === 'AbortError') return
      setPlaying('')
      void popups.message.error('没能播放，请重试')
    })
  }
  const rest = (): void => {
    // a new address pauses it, too
    if (audio.current?.paused) setPlaying('')
  }
  return { playing, toggle, element: <audio ref={audio} onPause={rest} onEnded={rest} /> }
}
