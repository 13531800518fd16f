import { type PointerEvent as PressEvent, useRef, useState } from 'react'
import { ask } from '../../shell/host'

/** In pixels. A hand that clicks isn't quite still. */
const THRESHOLD = 5

const logFailure = (error: unknown): void => console.warn('Dragging the floating ball failed', error)

/** The page can't move its window: it asks the host to, once a frame. What isn't a drag is a click. */
export function useDrag() {
  const [isPressed, setPressed] = useState(false)
  /** The last press: its click comes when it has ended. */
  const wasDrag = useRef(false)
  const frame = useRef(0)

  const follow = (): void => {
    ask('floating-ball:drag-move').catch(logFailure)
    frame.current = requestAnimationFrame(follow)
  }

  const press = ({ currentTarget, pointerId, clientX, clientY }: PressEvent<HTMLElement>): void => {
    const ball: HTMLElement = currentTarget
    wasDrag.current = false
    const end = new AbortController()
    const options = { signal: end.signal }
    setPressed(true)
    ball.setPointerCapture(pointerId)
    ball.addEventListener(
      'pointermove',
      (event) => {
        if (wasDrag.current || Math.hypot(event.clientX - clientX, event.clientY - clientY) <= THRESHOLD) return
        wasDrag.current = true
        ask('floating-ball:drag-start', clientX, clientY).catch(logFailure)
        follow()
      },
      options,
    )
    const release = (): void => {
      end.abort()
      setPressed(false)
      cancelAnimationFrame(frame.current)
      // either way the host then tells again where the pointer is
      ask(wasDrag.current ? 'floating-ball:drag-end' : 'floating-ball:reset-mouse').catch(logFailure)
    }
    ball.addEventListener('pointerup', release, options)
    ball.addEventListener('pointercancel', release, options)
  }
  return { isPressed, press, wasDrag }
}
