import { getDefaultStore, useAtomValue } from 'jotai'
import { activeVcn, isAudioPlayingFlag, readAloudState } from '../state'
import { type ActiveVcn, normalizeActiveVcn } from '../voices'
import { languageOf, voiceFor } from './language'
import { onSilence } from './onSilence'
import { Reading } from './Reading'

/** What a conversation tells of the answers that come. */
export interface Speaker {
  /** An answer may come. Who goes away or hears something else until then won't have it read. */
  expect: () => void
  start: (sid: string) => void
  /** What has come since. */
  feedText: (text: string) => void
  /** The text is whole. Answers of the older protocol have their id only now. */
  finish: (sid: string) => void
  /** Nothing is read any more, whichever answer it was. */
  stop: () => void
}

interface FinishedAnswer {
  sid: string
  text: string
  /** Absent: that of the text. */
  language?: string
}

const { get, set, sub } = getDefaultStore()
const choice = (): ActiveVcn => normalizeActiveVcn(get(activeVcn))
const soundOf = ({ cn, cnResId, en, speed }: ActiveVcn): string => [cn, cnResId, en, speed].join()

/** Reads answers of this page aloud: growing ones if the user wants that, finished ones when they are pressed. */
class AnswerSpeaker implements Speaker {
  private reading: Reading | undefined
  private isGrowing = false
  private sid = ''
  private isWanted = true
  private endWait = (): void => {}

  expect(): void {
    this.endWait()
    this.isWanted = true
    this.endWait = onSilence(() => (this.isWanted = false))
  }

  start(sid: string): void {
    this.endWait()
    if (!this.isWanted || !choice().autoStreamTts) return
    this.begin(sid)
    this.isGrowing = true
  }

  feedText(text: string): void {
    if (this.isGrowing) this.reading?.feed(text)
  }

  finish(sid: string): void {
    if (!this.isGrowing) return
    this.isGrowing = false
    this.sid = sid
    set(readAloudState, (state) => ({ ...state, playSid: sid }))
    this.reading?.finish()
  }

  stop(): void {
    this.reading?.stop()
  }

  /** Reads the answer; the one that is being read falls silent. */
  toggle({ sid, text, language }: FinishedAnswer): void {
    const wasPlaying = get(isAudioPlayingFlag) && get(readAloudState).playSid === sid
    this.stop()
    if (wasPlaying) return
    this.begin(sid, language ?? languageOf(text))
    void this.reading?.readWhole(text)
  }

  private begin(sid: string, language?: string): void {
    const chosen = choice()
    this.sid = sid
    // another voice can't go on in the middle of a text
    const endWatch = sub(activeVcn, () => {
      const { autoStreamTts } = choice()
      if (soundOf(choice()) !== soundOf(chosen) || (this.isGrowing && !autoStreamTts)) this.stop()
    })
    this.reading = new Reading({
      chooseVoice: (words) => voiceFor(language ?? languageOf(words), chosen),
      onChange: (phase) => {
        set(isAudioPlayingFlag, phase !== 'over')
        set(readAloudState, { playSid: phase === 'over' ? '' : this.sid, isLoading: phase === 'loading' })
        if (phase !== 'over') return
        endWatch()
        this.reading = undefined
        this.isGrowing = false
      },
    })
  }
}

export const answerSpeaker = new AnswerSpeaker()

/**
 * Whether this answer is being read aloud, and whether its voice is still being fetched.
 *
 * @param sid absent: whichever answer it is
 */
export function useReadAloud(sid?: string): { playing: boolean; loading: boolean } {
  const isPlaying = useAtomValue(isAudioPlayingFlag)
  const { playSid, isLoading } = useAtomValue(readAloudState)
  const playing = isPlaying && (sid === undefined || playSid === sid)
  return { playing, loading: playing && isLoading }
}
