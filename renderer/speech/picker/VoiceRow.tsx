/*
 * Draws one voice as a row with a button that plays the sample and a radio that selects the voice.
 * One click runs a whole reading through useStreamTts, and the phase that comes back turns the
 * same button into one that stops it.
 */
import { Radio } from 'antd'
import { useId } from 'react'
import { loadable } from '../../shell/loadable'
import { Row } from '../../shell/ui/rows/Row'
import { useStreamTts } from '../speaking/useStreamTts'
import { VoicePlayIcon } from '../VoicePlayIcon'
import type { Voice } from '../voices'
import css from './SpeakerModal.module.css'

interface VoiceRowProps {
  voice: Voice
  speed: number
  /** What it says to be heard. */
  sample: string
}

/** A voice that can be heard and chosen; the group around it holds the choice. */
export function VoiceRow({ voice: { name, des, vcn, imgUrl }, speed, sample }: VoiceRowProps) {
  const id = useId()
  const { start, feedText, finish, stop, isPlaying, isLoading } = useStreamTts({
    voiceName: vcn,
    voiceNameEn: vcn,
    speed,
  })
  // Loading counts as on, so a second click cancels a sample whose sound hasn't come yet.
  const isOn = isPlaying || isLoading
  const label = isOn ? `停止试听${name}` : `试听${name}`
  const handleClick = (): void => {
    if (isOn) return stop()
    // start must come first, as the other two act on the reading it makes. finish then says a
    // sample that was too short to choose its voice.
    start()
    feedText(sample)
    finish()
  }
  return (
    <Row
      icon={<img className={css.picture} src={loadable(imgUrl)} alt="" />}
      title={<label htmlFor={id}>{name}</label>}
      note={des}
      end={
        <span className={css.controls}>
          <button type="button" className={css.listen} title={label} aria-label={label} onClick={handleClick}>
            <VoicePlayIcon isPlaying={isOn} fontColor={isOn ? 'var(--ui-accent)' : undefined} />
          </button>
          <Radio id={id} value={vcn} aria-label={name} />
        </span>
      }
    />
  )
}
