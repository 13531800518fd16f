/*
 * Draws the controls that the audio and video players share. It holds no state: times, speed and
 * failure come from the `useRange` result, and clicks go back to its functions. After a failure a
 * retry button takes the place of all controls.
 */
import { Button } from 'antd'
import { IconButton } from '../../shell/ui/marks/IconButton'
import css from './source.module.css'
import { clock, type TimeRange, type useRange } from './useRange'

interface RangeControlsProps {
  player: Omit<ReturnType<typeof useRange>, 'props'>
  range?: TimeRange
}

/** Play, speed, and where the cited span lies. */
export function RangeControls({ player, range }: RangeControlsProps) {
  const { time, playing, speed, failed } = player
  if (failed) {
    return (
      <p role="alert" className={css.controls}>
        没能播放
        <Button size="small" onClick={player.reload}>
          重试
        </Button>
      </p>
    )
  }
  // Takes seconds, while a range is in milliseconds. With a total of 200 s, a span from 65000 to
  // 130000 starts at 32.5% and ends at 65%. An unknown total gives 0% instead of a division by
  // zero, and the clamp keeps bars inside the track.
  const share = (seconds: number): string =>
    `${time.total ? Math.min(100, Math.max(0, (seconds / time.total) * 100)) : 0}%`
  return (
    <div className={css.controls}>
      <IconButton icon={playing ? 'pause' : 'play'} label={playing ? '暂停' : '播放'} onClick={player.toggle} />
      <div className={css.track}>
        <i className={css.played} style={{ width: share(time.current) }} />
        {range && (
          <i
            className={css.span}
            style={{ left: share(range.bg / 1000), right: `calc(100% - ${share(range.ed / 1000)})` }}
          />
        )}
      </div>
      <span className={css.time}>
        {clock(time.current)}/{clock(time.total)}
      </span>
      <button type="button" aria-label={`播放速度 ${speed}x`} className={css.speed} onClick={player.nextSpeed}>
        {speed}x
      </button>
    </div>
  )
}
