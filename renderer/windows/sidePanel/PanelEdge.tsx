import { type KeyboardEvent, type PointerEvent, useRef } from 'react'
import { ask } from '../../shell/host'
import css from './AIChatManager.module.css'

const STEP = 20

const logFailure = (error: unknown): void => console.warn('The width of the panel stays', error)

/** The edge beside the web page: it makes the panel wider or narrower. */
export function PanelEdge() {
  const frame = useRef(0)
  const handleKeyDown = (event: KeyboardEvent): void => {
    const step = { ArrowLeft: STEP, ArrowRight: -STEP }[event.key]
    if (step === undefined) return
    event.preventDefault()
    ask('side-panel:width', innerWidth + step).catch(logFailure)
  }
  // the page moves with its edge, so only the host knows where the pointer is: it follows once a frame
  const follow = (grip: number): void => {
    ask('side-panel:drag-edge', grip).catch(logFailure)
    frame.current = requestAnimationFrame(() => follow(grip))
  }
  const handlePointerDown = ({ currentTarget, pointerId, clientX }: PointerEvent): void => {
    currentTarget.setPointerCapture(pointerId)
    follow(clientX)
  }
  return (
    <div
      role="separator"
      tabIndex={0}
      aria-label="调整AI助手宽度"
      aria-orientation="vertical"
      className={css.edge}
      onKeyDown={handleKeyDown}
      onPointerDown={handlePointerDown}
      onLostPointerCapture={() => cancelAnimationFrame(frame.current)}
    />
  )
}
