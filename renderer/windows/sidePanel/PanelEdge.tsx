import { type KeyboardEvent, type PointerEvent, useRef, useSyncExternalStore } from 'react'
import { PANEL_WIDTH } from '../../../shared/measures'
import { ask } from '../../shell/host'
import css from './AIChatManager.module.css'

const STEP = 20

const logFailure = (error: unknown): void => console.warn('The width of the panel stays', error)

function followWidth(tell: () => void): () => void {
  window.addEventListener('resize', tell)
  return () => window.removeEventListener('resize', tell)
}

/** The edge beside the web page: it makes the panel wider or narrower. */
export function PanelEdge() {
  const frame = useRef(0)
  const width = useSyncExternalStore(followWidth, () => innerWidth)
  const handleKeyDown = (event: KeyboardEvent): void => {
    const step = { ArrowLeft: STEP, ArrowRight: -STEP }[event.key]
    if (step === undefined) return
    event.preventDefault()
    ask('side-panel:width', width + step).catch(logFailure)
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
      aria-valuemin={PANEL_WIDTH.least}
      aria-valuemax={PANEL_WIDTH.most}
      aria-valuenow={width}
      className={css.edge}
      onKeyDown={handleKeyDown}
      onPointerDown={handlePointerDown}
      onLostPointerCapture={() => cancelAnimationFrame(frame.current)}
    />
  )
}
