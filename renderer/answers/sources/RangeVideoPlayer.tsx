/*
 * Plays a cited film, with `useRange` feeding both the `video` element and the controls below it.
 * A click on the film toggles playing only while `detail` is below 2, so a double click toggles
 * once, not twice.
 */
import { RangeControls } from './RangeControls'
import css from './source.module.css'
import { type TimeRange, useRange } from './useRange'

export interface RangePlayerProps {
  sourceUrl: string
  /** Absent: the whole recording. */
  timeRange?: TimeRange
}

export function RangeVideoPlayer({ sourceUrl, timeRange }: RangePlayerProps) {
  const { props, ...player } = useRange<HTMLVideoElement>(timeRange)
  return (
    <div className={css.player}>
      <video
        {...props}
        src={sourceUrl}
        className={css.film}
        // whoever double-clicks a film wants to see it
        onClick={({ detail }) => detail < 2 && player.toggle()}
      />
      <RangeControls player={player} range={timeRange} />
    </div>
  )
}
