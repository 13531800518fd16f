/*
 * Draws the photo on a canvas with the frame over it, and turns pointer and key input into new
 * frames. The component keeps no frame of its own: what dragFrame computes goes out through
 * onChange, comes back as a prop and causes the next drawing. Only the held grip with its last
 * point, and the cursor, live here.
 */
import { type KeyboardEvent, type PointerEvent, type RefObject, useEffect, useRef, useState } from 'react'
import { cursorOf, dragFrame, type Frame, type Grip, gripAt, type Size } from './frame'
import css from './math.module.css'

interface ImageClipProps {
  /** The canvas shows nothing but the photo and is as large as the frame's numbers mean. */
  photo: HTMLImageElement
  size: Size
  /** Without one there is nothing to adjust yet. */
  frame?: Frame
  onChange: (frame: Frame) => void
  /** Enter. */
  onConfirm: () => void
}

const STEP = 8
const arrows: Partial<Record<string, [number, number]>> = {
  ArrowLeft: [-STEP, 0],
  ArrowRight: [STEP, 0],
  ArrowUp: [0, -STEP],
  ArrowDown: [0, STEP],
}

/** A photo with the frame that is to be cut out of it. Arrows move the frame; with Shift they change its size. */
export function ImageClip({ photo, size, frame, onChange, onConfirm }: ImageClipProps) {
  const canvas = useRef<HTMLCanvasElement>(null)
  const drag = useRef<{ grip: Grip; x: number; y: number }>(null)
  const [cursor, setCursor] = useState('default')

  useEffect(() => draw(canvas, photo, size, frame), [photo, size, frame])
  const isAdjusting = frame !== undefined
  // Depends on the boolean and not on the frame, so the canvas takes the focus once when adjusting
  // begins and not at every step of a drag.
  useEffect(() => {
    if (isAdjusting) canvas.current?.focus()
  }, [isAdjusting])

  const pointOf = ({ clientX, clientY, currentTarget }: PointerEvent): { x: number; y: number } => {
    const box = currentTarget.getBoundingClientRect()
    // Layout may show the canvas smaller than its pixels: 800 pixels in a box 400 wide give a
    // scale of 2. The height uses the same factor, so the box has to keep the photo's proportions.
    const scale = size.width / box.width
    return { x: (clientX - box.left) * scale, y: (clientY - box.top) * scale }
  }
  const handlePointerDown = (event: PointerEvent): void => {
    const point = pointOf(event)
    const grip = frame && gripAt(frame, point)
    if (!grip) return
    // With the capture, moves and the release still arrive here when the pointer leaves the
    // canvas, so a drag can't stay held.
    event.currentTarget.setPointerCapture(event.pointerId)
    drag.current = { grip, ...point }
  }
  const handlePointerMove = (event: PointerEvent): void => {
    if (!frame) return
    const point = pointOf(event)
    const held = drag.current
    if (!held) return setCursor(cursorOf(gripAt(frame, point)))
    onChange(dragFrame(frame, held.grip, point.x - held.x, point.y - held.y, size))
    // The next step is measured from here, since the frame already contains this one. Keeping the
    // first point would add the same distance again.
    drag.current = { grip: held.grip, ...point }
  }
  const handleKeyDown = (event: KeyboardEvent): void => {
    const by = arrows[event.key]
    if (frame && event.key === 'Enter') onConfirm()
    else if (frame && by) onChange(dragFrame(frame, event.shiftKey ? ['right', 'bottom'] : 'move', ...by, size))
    else return
    event.preventDefault()
  }
  return (
    <canvas
      ref={canvas}
      className={css.canvas}
      {...size}
      style={{ cursor }}
      role={isAdjusting ? 'application' : 'img'}
      tabIndex={isAdjusting ? 0 : undefined}
      aria-label={isAdjusting ? '框选范围，用方向键移动，按住 Shift 调整大小' : '题目图片'}
      onPointerDown={handlePointerDown}
      onPointerMove={handlePointerMove}
      onPointerUp={() => (drag.current = null)}
      onPointerCancel={() => (drag.current = null)}
      onKeyDown={handleKeyDown}
    />
  )
}

function draw(canvas: RefObject<HTMLCanvasElement | null>, photo: HTMLImageElement, size: Size, frame?: Frame): void {
  const pen = canvas.current?.getContext('2d')
  if (!pen) return
  const { width, height } = size
  pen.clearRect(0, 0, width, height)
  pen.drawImage(photo, 0, 0, width, height)
  if (!frame) return
  const { x, y, dx, dy } = frame
  pen.fillStyle = 'rgb(0 0 0 / 50%)'
  pen.beginPath()
  pen.rect(0, 0, width, height)
  pen.rect(x, y, dx, dy)
  // Points inside both rectangles count as outside under this rule, so the frame stays clear.
  pen.fill('evenodd') // all but the frame
  pen.strokeStyle = pen.fillStyle = '#ffffff'
  pen.lineWidth = 2
  pen.strokeRect(x, y, dx, dy)
  for (const atX of [x, x + dx]) for (const atY of [y, y + dy]) pen.fillRect(atX - 4, atY - 4, 8, 8)
}
