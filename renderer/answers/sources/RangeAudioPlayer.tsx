/*
 * Plays a cited recording through a bare `audio` element: `useRange` supplies the element's props,
 * and the rest of its result drives `RangeControls`.
 */
import { RangeControls } from './RangeControls'
import type { RangePlayerProps } from './RangeVideoPlayer'
import css from './source.module.css'
import { useRange } from './useRange'

export function RangeAudioPlayer({ sourceUrl, timeRange }: RangePlayerProps) {
  const { props, ...player } = useRange<HTMLAudioElement>(timeRange)
  return (
    <div className={css.player}>
      <audio {...props} src={sourceUrl} />
      <RangeControls player={player} range={timeRange} />
    </div>
  )
}
