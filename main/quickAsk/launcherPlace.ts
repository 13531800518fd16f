import type { Display, Rectangle } from 'electron'

export const QUICK_CLIENT_SIZES = {
  collapsed: { width: 550, height: 160 },
  expanded: { width: 550, height: 600 },
} as const

type Size = Pick<Rectangle, 'width' | 'height'>
type WorkArea = Pick<Display, 'workArea'>

/** In the middle of the display. */
export const centreOn = ({ workArea }: WorkArea, size: Size): Rectangle => placeOn(workArea, size, 2)

/** Where the eye looks first: a third of the free height is above it. */
export const placeHigh = ({ workArea }: WorkArea, size: Size): Rectangle => placeOn(workArea, size, 3)

/** A low screen has less height than it wants. */
function placeOn(area: Rectangle, { width, height: wanted }: Size, part: number): Rectangle {
  const height = Math.min(wanted, area.height)
  return {
    x: area.x + Math.floor((area.width - width) / 2),
    y: area.y + Math.floor((area.height - height) / part),
    width,
    height,
  }
}
