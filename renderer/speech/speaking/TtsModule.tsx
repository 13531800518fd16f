import { getDefaultStore } from 'jotai'
import { useEffect, useEffectEvent } from 'react'
import { activeVcn } from '../state'
import { normalizeActiveVcn } from '../voices'
import { languageOf, voiceFor } from './language'
import { Reading, type ReadingPhase } from './Reading'

interface TtsModuleProps {
  audioText: string
  /** Reads the text as long as this is true. */
  isAudioPlaying: boolean
  /** Called with false when the reading ends by itself or can't begin. */
  changeAudioBtn: (isPlaying: false) => void
  /** Absent: that of the text. */
  language?: string
  onLoadingChange?: (isLoading: boolean) => void
  /** Each person of a story speaks with a voice of its own. */
  isMultiRole?: boolean
  /** Of the answer with the story: the service knows its persons. */
  playSid?: string
  /** Called when the first of several voices is heard. */
  changeMultiLoading?: () => void
}

/** Reads one text aloud and draws nothing. */
export function TtsModule({
  audioText,
  isAudioPlaying,
  changeAudioBtn,
  language,
  onLoadingChange,
  isMultiRole = false,
  playSid,
  changeMultiLoading,
}: TtsModuleProps) {
  const tellEnd = useEffectEvent(() => changeAudioBtn(false))
  const tellPhase = useEffectEvent((phase: ReadingPhase) => {
    onLoadingChange?.(phase === 'loading')
    if (isMultiRole && phase === 'playing') changeMultiLoading?.()
  })
  const story = isMultiRole ? playSid : undefined
  useEffect(() => {
    if (!isAudioPlaying) return
    let isWanted = true
    const reading = new Reading({
      chooseVoice: (words) => ({
        ...voiceFor(language ?? languageOf(words), normalizeActiveVcn(getDefaultStore().get(activeVcn))),
        story,
      }),
      onChange: (phase) => {
        tellPhase(phase)
        if (phase === 'over' && isWanted) tellEnd()
      },
    })
    void reading.readWhole(audioText)
    return () => {
      isWanted = false
      reading.stop()
    }
  }, [isAudioPlaying, audioText, language, story])
  return null
}
