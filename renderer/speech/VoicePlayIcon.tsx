import { Icon } from '../shell/ui/marks/Icon'
import css from './VoicePlayIcon.module.css'

interface VoicePlayIconProps {
  isPlaying: boolean
  fontColor?: string
  size?: number
}

/** A moving wave while a voice is heard, else what starts it. Decoration only: the button around it carries the name. */
export const VoicePlayIcon = ({ isPlaying, fontColor, size = 18 }: VoicePlayIconProps) =>
  isPlaying ? (
    <svg className={css.wave} width={size} height={size} viewBox="0 0 20 20" color={fontColor} aria-hidden="true">
      <path d="M4 7.5v5" />
      <path d="M8 4.5v11" />
      <path d="M12 6v8" />
      <path d="M16 7.5v5" />
    </svg>
  ) : (
    <span style={{ display: 'contents', color: fontColor }}>
      <Icon name="play" size={size} />
    </span>
  )
