/*
 * Pure calculations for captures: whole-number display bounds, the place of the result panel, the
 * source that shows a display, and file names. They take plain values and touch no window or
 * screen, so they can be tested without Electron running.
 */
import type { DesktopCapturerSource, Display, Rectangle } from 'electron'
import type { CaptureDisplay } from '../../shared/channels/capture'

/** Of the window in which a region's text, translation or explanation is shown. */
const PANEL = { width: 500, height: 350 }

/**
 * Flooring goes downwards for negative positions, too: -0.5 becomes -1.
 */
export function captureDisplayOf({ id, bounds, scaleFactor }: Pick<Display, 'id' | 'bounds' | 'scaleFactor'>) {
  const { x, y, width, height } = bounds
  const whole = { x: Math.floor(x), y: Math.floor(y), width: Math.floor(width), height: Math.floor(height) }
  return { id, ...whole, scaleFactor } satisfies CaptureDisplay
}

/**
 * Drops further fields, such as the id and scale factor of a display.
 */
export const boundsOf = ({ x, y, width, height }: Rectangle): Rectangle => ({ x, y, width, height })

/**
 * Centred on the display: at 0, 0 with 1920 by 1080 the panel lies at 710, 365.
 */
export const panelOn = ({ x, y, width, height }: Rectangle): Rectangle => ({
  x: Math.floor(x + (width - PANEL.width) / 2),
  y: Math.floor(y + (height - PANEL.height) / 2),
  ...PANEL,
})

type Source = Pick<DesktopCapturerSource, 'id' | 'display_id'>

/** Some systems don't tell to which display a source belongs: a single one is taken. */
export const sourceOf = <S extends Source>(sources: S[], { id }: Pick<CaptureDisplay, 'id'>): S | undefined =>
  sources.length === 1
    ? sources[0]
    : sources.find((source) => source.display_id === String(id) || source.id.startsWith(`screen:${id}:`))

/** "20260131093005123.png" */
export function fileNameAt(time: Date): string {
  // Fixed widths make 17 digits in local time, so names sort by the moment.
  const pad = (value: number, length = 2): string => String(value).padStart(length, '0')
  const day = [pad(time.getFullYear(), 4), pad(time.getMonth() + 1), pad(time.getDate())]
  const clock = [pad(time.getHours()), pad(time.getMinutes()), pad(time.getSeconds()), pad(time.getMilliseconds(), 3)]
  return `${[...day, ...clock].join('')}.png`
}
