/*
 * Draws an enlarged cut-out of the picture beside the pointer, with the pointed pixel framed and
 * its place written below. A window listener changes the elements directly through refs, so that a
 * movement causes no render.
 */
import { useEffect, useRef } from 'react'
import css from './editor.module.css'
import { SCREENSHOT_LANG } from './labels'
import type { Size } from './region'

const WIDTH = 120
const HEIGHT = 80
const ZOOM = 8
const GAP = 16
/** With the line that tells the place. */
const WHOLE_HEIGHT = HEIGHT + 24

/** Shows the pixels under the pointer, so that the edge of a region can be set exactly. */
export function Magnifier({ picture, screen }: { picture: ImageBitmap; screen: Size }) {
  const box = useRef<HTMLDivElement>(null)
  const canvas = useRef<HTMLCanvasElement>(null)
  const place = useRef<HTMLSpanElement>(null)
  // drawn without React: it follows every movement
  useEffect(() => {
    // Picture pixels for each logical one: at a scale of 2, a pointer at 100 points to pixel 200.
    const scale = picture.width / screen.width
    const follow = ({ clientX, clientY }: PointerEvent): void => {
      const context = canvas.current?.getContext('2d')
      if (!context || !box.current || !place.current) return
      // At a zoom of 8, 15 by 10 picture pixels fill the 120 by 80 canvas.
      const [across, down] = [WIDTH / ZOOM, HEIGHT / ZOOM]
      const [x, y] = [Math.floor(clientX * scale), Math.floor(clientY * scale)]
      context.imageSmoothingEnabled = false
      // Near the edge of the screen the cut-out reaches beyond the picture and covers just part of
      // the canvas; the rest would keep its old pixels.
      context.clearRect(0, 0, WIDTH, HEIGHT)
      context.drawImage(picture, x - across / 2, y - down / 2, across, down, 0, 0, WIDTH, HEIGHT)
      context.strokeStyle = '#2b6de5'
      // The cut-out begins 7.5 pixels left of x and 5 above y, so the pointed pixel starts at 60,
      // 40, the middle of the canvas, and is 8 wide.
      context.strokeRect(WIDTH / 2, HEIGHT / 2, ZOOM, ZOOM)
      place.current.textContent = `${SCREENSHOT_LANG.magnifier_position_label} ${x}, ${y}`
      const isRight = clientX + GAP + WIDTH > screen.width
      const isLow = clientY + GAP + WHOLE_HEIGHT > screen.height
      // On a screen 400 wide, a pointer at 300 would need 300 + 16 + 120 = 436, so the box goes to
      // its left, at 164.
      const left = isRight ? clientX - GAP - WIDTH : clientX + GAP
      const top = isLow ? clientY - GAP - WHOLE_HEIGHT : clientY + GAP
      box.current.style.translate = `${left}px ${top}px`
      box.current.style.visibility = 'visible'
    }
    window.addEventListener('pointermove', follow)
    return () => window.removeEventListener('pointermove', follow)
  }, [picture, screen])
  return (
    <div ref={box} className={css.magnifier} aria-hidden="true">
      <canvas ref={canvas} width={WIDTH} height={HEIGHT} />
      <span ref={place} />
    </div>
  )
}
