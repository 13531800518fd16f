/*
 * Lets wheel, arrow keys and two buttons move through a row of files of which the parent holds the
 * index. Each way ends in `step`, which clamps the new index and reports it; the parent then
 * passes down another `activeIndex` and child.
 */
import { type KeyboardEvent, type MouseEvent, type ReactNode, useEffect, useEffectEvent, useRef } from 'react'
import { IconButton } from '../../../shell/ui/marks/IconButton'
import css from './gallery.module.css'

interface ArtifactGalleryStageProps {
  activeIndex: number
  itemCount: number
  onNavigate: (index: number) => void
  children: ReactNode
}

/** Shows one file of several, and leads to its neighbours. */
export function ArtifactGalleryStage({ activeIndex, itemCount, onNavigate, children }: ArtifactGalleryStageProps) {
  const stage = useRef<HTMLDivElement>(null)
  const step = (by: number): void => {
    // With 3 files and index 2, a step of 1 gives min(2, 3) = 2, the same index, so nothing is
    // reported.
    const next = Math.min(itemCount - 1, Math.max(0, activeIndex + by))
    if (next !== activeIndex) onNavigate(next)
  }
  // The listener is registered once, yet this reads the index of the latest render. The larger
  // movement counts: deltaX 5 and deltaY -30 give -1.
  const turn = useEffectEvent(({ deltaX, deltaY }: WheelEvent) =>
    step(Math.sign(Math.abs(deltaX) > Math.abs(deltaY) ? deltaX : deltaY)),
  )
  useEffect(() => {
    const element = stage.current!
    const handleWheel = (event: WheelEvent): void => {
      // This also happens at either end, so the page doesn't scroll on under the stage.
      event.preventDefault()
      event.stopPropagation()
      turn(event)
    }
    // React's own listener may not prevent anything
    element.addEventListener('wheel', handleWheel, { passive: false })
    return () => element.removeEventListener('wheel', handleWheel)
  }, [])

  const handleKeyDown = (event: KeyboardEvent): void => {
    if (event.key !== 'ArrowLeft' && event.key !== 'ArrowRight') return
    event.preventDefault()
    event.stopPropagation()
    step(event.key === 'ArrowLeft' ? -1 : 1)
  }
  const handleStep = (by: number) => (event: MouseEvent) => {
    event.stopPropagation()
    step(by)
  }
  return (
    <div ref={stage} role="group" aria-label="产物" tabIndex={0} className={css.stage} onKeyDown={handleKeyDown}>
      <IconButton icon="back" label="上一个产物" disabled={activeIndex === 0} onClick={handleStep(-1)} />
      <div className={css.shown}>{children}</div>
      <IconButton icon="forward" label="下一个产物" disabled={activeIndex === itemCount - 1} onClick={handleStep(1)} />
    </div>
  )
}
