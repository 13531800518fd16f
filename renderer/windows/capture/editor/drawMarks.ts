/*
 * Paints marks onto a canvas and builds the PNG of a region with them. `drawMarks` sets the pen
 * for each mark and leaves the shape to `drawMark`, which works in logical pixels. Only the mosaic
 * also needs the picture and its scale, because it reads the picture's own pixels. `composeRegion`
 * prepares a context with the right shift and scale and then runs the same drawing on it.
 */
import { boxOf, fontOf, lineHeightOf, linesOf, type Mark } from './marks'
import { pixelsOf, type Region } from './region'

type Context = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D

/** Logical pixels that become one. */
const MOSAIC_BLOCK = 4
const ARROW_HEAD = 0.45 // radians to each side

/** @param scale pixels of the picture for each logical pixel; the context has them already */
export function drawMarks(context: Context, picture: ImageBitmap, marks: readonly Mark[], scale: number): void {
  // Later marks cover earlier ones. A mosaic reads the bare picture, so it hides the marks below
  // it instead of blurring them.
  for (const mark of marks) {
    // Keeps the font, the baseline and the smoothing that one mark sets from reaching the next.
    context.save()
    Object.assign(context, { strokeStyle: mark.colour, fillStyle: mark.colour, lineWidth: mark.size })
    Object.assign(context, { lineCap: 'round', lineJoin: 'round' })
    drawMark(context, picture, mark, scale)
    context.restore()
  }
}

function drawMark(context: Context, picture: ImageBitmap, mark: Mark, scale: number): void {
  const { x, y, width, height } = boxOf(mark)
  // The path isn't part of what `save` and `restore` keep, so without this the former mark would
  // be stroked again.
  context.beginPath()
  switch (mark.tool) {
    case 'rectangle':
      return context.strokeRect(x, y, width, height)
    case 'ellipse':
      context.ellipse(x + width / 2, y + height / 2, width / 2, height / 2, 0, 0, 2 * Math.PI)
      return context.stroke()
    case 'arrow':
      return drawArrow(context, mark)
    case 'brush':
      // On an empty path the first `lineTo` only sets the starting point.
      for (const point of mark.points) context.lineTo(point.x, point.y)
      return context.stroke()
    case 'text':
      context.font = fontOf(mark)
      context.textBaseline = 'middle'
      // Each line is centred in its own height: at size 4 that is 30.8, so the middles lie 15.4
      // and 46.2 below the top.
      return linesOf(mark).forEach((line, index) => context.fillText(line, x, y + (index + 0.5) * lineHeightOf(mark)))
    case 'mosaic':
      return drawMosaic(context, picture, { x, y, width, height }, { scale, block: MOSAIC_BLOCK * mark.size })
  }
}

function drawArrow(context: Context, { points, size }: Mark): void {
  const [from, to] = points
  if (!from || !to) return
  const direction = Math.atan2(to.y - from.y, to.x - from.x)
  const head = 8 + size * 3
  // Steps back from the tip: at size 4 the head is 20 long, so for an arrow to the right the wings
  // lie about 18 behind the tip and 8.7 to each side.
  const wing = (turn: number): [number, number] => [
    to.x - head * Math.cos(direction + turn),
    to.y - head * Math.sin(direction + turn),
  ]
  context.moveTo(from.x, from.y)
  context.lineTo(to.x, to.y)
  context.stroke()
  context.beginPath()
  context.moveTo(to.x, to.y)
  context.lineTo(...wing(ARROW_HEAD))
  context.lineTo(...wing(-ARROW_HEAD))
  context.closePath()
  context.fill()
  context.stroke()
}

/** What it covers can't be read from the picture any more: each block has one colour. */
function drawMosaic(context: Context, picture: ImageBitmap, box: Region, how: { scale: number; block: number }): void {
  const { x, y, width, height } = pixelsOf(box, how.scale)
  if (width < 1 || height < 1) return
  // A box of 100 by 60 with blocks of 16 becomes 6 by 4 pixels; stretched back, each covers about
  // 16.7 by 15.
  const across = Math.max(1, Math.round(box.width / how.block))
  const down = Math.max(1, Math.round(box.height / how.block))
  const small = new OffscreenCanvas(across, down)
  const blocks = small.getContext('2d')!
  blocks.imageSmoothingQuality = 'high'
  blocks.drawImage(picture, x, y, width, height, 0, 0, across, down)
  // With smoothing, the enlarged blocks would run into each other.
  context.imageSmoothingEnabled = false
  context.drawImage(small, box.x, box.y, box.width, box.height)
}

/** The region with its marks as a PNG, in the screen's own pixels. */
export async function composeRegion(
  picture: ImageBitmap,
  region: Region,
  marks: readonly Mark[],
  scale: number,
): Promise<Uint8Array<ArrayBuffer>> {
  const { x, y, width, height } = pixelsOf(region, scale)
  const canvas = new OffscreenCanvas(width, height)
  const context = canvas.getContext('2d')!
  context.drawImage(picture, -x, -y)
  // Marks have screen coordinates, so they are scaled first and then shifted by whole pixels of
  // the picture. The picture is drawn before this, as it needs no scale.
  context.translate(-x, -y)
  context.scale(scale, scale)
  drawMarks(context, picture, marks, scale)
  return new Uint8Array(await (await canvas.convertToBlob({ type: 'image/png' })).arrayBuffer())
}
