/*
 * Wraps a Reading for a component: start makes one, feedText and finish pass text to it, and its
 * phases become state that redraws the component. The reading itself is kept in a ref, so it
 * outlives each redraw and is stopped on unmounting.
 */
import { useEffect, useRef, useState } from 'react'
import { languageOf } from './language'
import { Reading, type ReadingPhase } from './Reading'

interface StreamTtsOptions {
  /** For everything that isn't English. */
  voiceName: string
  voiceNameEn: string
  voiceResourceId?: string
  speed?: number
}

/** Reads a text aloud while it comes. */
export function useStreamTts({ voiceName, voiceNameEn, voiceResourceId, speed = 50 }: StreamTtsOptions) {
  const [phase, setPhase] = useState<ReadingPhase>('over')
  const reading = useRef<Reading>(null)
  const stop = (): void => reading.current?.stop()
  useEffect(() => () => reading.current?.stop(), [])

  const start = (): void => {
    // The constructor emits stopAudio, so a reading left from an earlier start reports its end
    // before this one reports loading.
    reading.current = new Reading({
      chooseVoice: (words) =>
        languageOf(words) === 'en' ? { vcn: voiceNameEn, speed } : { vcn: voiceName, resource: voiceResourceId, speed },
      onChange: setPhase,
    })
  }
  return {
    start,
    feedText: (text: string): void => reading.current?.feed(text),
    finish: (): void => reading.current?.finish(),
    stop,
    isPlaying: phase === 'playing',
    isLoading: phase === 'loading',
  }
}
