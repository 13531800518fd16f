import { getDefaultStore } from 'jotai'
import { useEffect, useEffectEvent } from 'react'
import { activeVcn } from '../state'
import { normalizeActiveVcn } from '../voices'
import { languageOf, voiceFor } from './language'
import { Reading } from './Reading'

interface TtsModuleProps {
  audioText: string
  /** Reads the text as long as this is true. */
  isAudioPlaying: boolean
  /** Called with false when the reading ends by itself or can't begin. */
  changeAudioBtn: (isPlaying: false) => void
  /** Absent: that of the text. */
  language?: string
  onLoadingChange?: (isLoading: boolean) => void
}

/** Reads one text aloud and draws nothing. */
export function TtsModule({ audioText, isAudioPlaying, changeAudioBtn, language, onLoadingChange }: TtsModuleProps) {
  const tellEnd = useEffectEvent(() => changeAudioBtn(false))
  const tellLoading = useEffectEvent((isLoading: boolean) => onLoadingChange?.(isLoading))
  useEffect(() => {
    if (!isAudioPlaying) return
    let isWanted = true
    const reading = new Reading({
      chooseVoice: (words) =>
        voiceFor(language ?? languageOf(words), normalizeActiveVcn(getDefaultStore().get(activeVcn))),
      onChange: (phase) => {
        tellLoading(phase === 'loading')
        if (phase === 'over' && isWanted) tellEnd()
      },
    })
    void reading.readWhole(audioText)
    return () => {
      isWanted = false
      reading.stop()
    }
  }, [isAudioPlaying, audioText, language])
  return null
}
