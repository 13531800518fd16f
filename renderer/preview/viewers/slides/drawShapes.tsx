/*
 * Paints shapes onto a canvas by letting React render them into a detached SVG, which is
 * serialized and loaded as a picture. This goes piece by piece, each drawn over the last, so the
 * order of the shapes decides what covers what. After an abort or a failure, what was painted
 * before stays on the canvas.
 */
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import type { OfficePackage } from '../office/openPackage'
import { SVG } from '../office/parts'
import { Turn } from '../office/Turn'
import { iconWriter } from './icons'
import { piecesOf } from './shapeRuns'
import type { Shape } from './readSlide'
import { ShapeView } from './ShapeView'

/** Shapes that a browser draws well within a frame. */
const PIECE = 50

/** Letters that no XML has. */
const FORBIDDEN = /[^\P{Cc}\t\n\r]|[\ufffe\uffff]/gu

/** Draws shapes as they would stand in the page, piece by piece. @param size that of the slide, in its pixels */
export async function drawShapes(
  canvas: HTMLCanvasElement,
  shapes: readonly Shape[],
  { width, height }: { width: number; height: number },
  pictureAt: OfficePackage['pictureAt'],
  signal: AbortSignal,
): Promise<void> {
  const context = canvas.getContext('2d')!
  const turn = new Turn(signal)
  // How many pixels of the canvas one pixel of the slide gets: a canvas of 1920 for a slide of 960
  // gives 2.
  const writeIcons = iconWriter(pictureAt, canvas.width / width)
  const stage = document.createElement('div')
  const root = createRoot(stage)
  try {
    for (const part of piecesOf(shapes, PIECE)) {
      const piece = await writeIcons(part)
      signal.throwIfAborted()
      // React would otherwise render later, and the serializer would find nothing or the piece
      // before.
      flushSync(() =>
        root.render(
          <svg width={width} height={height}>
            <foreignObject width={width} height={height}>
              <div style={{ font: '24px/1.2 system-ui, sans-serif', color: '#000' }}>
                {piece.map((shape, index) => (
                  <ShapeView key={index} shape={shape} />
                ))}
              </div>
            </foreignObject>
          </svg>,
        ),
      )
      // One forbidden letter would make the whole picture unreadable, so each becomes a space.
      const markup = new XMLSerializer().serializeToString(stage.firstChild!).replaceAll(FORBIDDEN, ' ')
      const address = URL.createObjectURL(new Blob([markup], { type: SVG }))
      try {
        const picture = new Image()
        picture.src = address
        await picture.decode()
        signal.throwIfAborted()
        context.drawImage(picture, 0, 0, canvas.width, canvas.height)
      } finally {
        // Runs after a failure or an abort, too; the address would keep the blob in memory.
        URL.revokeObjectURL(address)
      }
      await turn.offer()
    }
  } finally {
    root.unmount()
  }
}
