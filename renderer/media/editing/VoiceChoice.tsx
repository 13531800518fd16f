/*
 * Lists the voices and the pieces of music a film can have, and reports a pick through onChoose as
 * a change of just that one field. The current pick comes in with choice, so no selection is held
 * here. Listening goes through useSample, whose playing address decides which row offers to stop.
 */
import type { VmsConfigList } from '../../../shared/service/films'
import { Picture } from '../../shell/ui/things/Picture'
import { IconButton } from '../../shell/ui/marks/IconButton'
import type { FilmChoice } from './editedFilm'
import css from './editing.module.css'
import { useSample } from './useSample'

interface VoiceChoiceProps {
  lists: VmsConfigList
  choice: FilmChoice
  onChoose: (change: Partial<FilmChoice>) => void
}

/** Who is heard, and what plays behind the words. Each can be tried. */
export function VoiceChoice({ lists, choice, onChoose }: VoiceChoiceProps) {
  // Both lists share this one player, so trying music ends a voice that is being tried. The
  // element has to be rendered, since toggle does nothing while its ref is empty.
  const { playing, toggle, element } = useSample()
  return (
    <>
      {element}
      <h3 className={css.heading}>音库</h3>
      <div className={css.rows}>
        {lists.speaker.map((speaker) => (
          <div key={speaker.vcn} className={css.row}>
            <button
              type="button"
              aria-pressed={speaker.name === choice.speaker.name}
              onClick={() => onChoose({ speaker })}
            >
              <Picture src={speaker.picUrl} />
              {speaker.name}
            </button>
            <button type="button" className={css.listen} onClick={() => toggle(speaker.audioUrl)}>
              {playing === speaker.audioUrl ? '停止' : '试听'}
            </button>
          </div>
        ))}
      </div>
      <h3 className={css.heading}>背景音乐</h3>
      <div className={css.rows}>
        {lists.bgm.map((music) => {
          const isPlaying = playing === music.audioUrl
          return (
            <div key={music.audioUrl} className={css.row}>
              <button type="button" aria-pressed={music.name === choice.music.name} onClick={() => onChoose({ music })}>
                {music.name}
              </button>
              <IconButton
                icon={isPlaying ? 'pause' : 'play'}
                label={`${isPlaying ? '停止' : '播放'}${music.name}`}
                onClick={() => {
                  // Trying music also picks it, while trying a voice leaves the choice as it is. A
                  // second click stops the sound, and the music stays chosen.
                  onChoose({ music })
                  toggle(music.audioUrl)
                }}
              />
            </div>
          )
        })}
      </div>
    </>
  )
}
