/*
 * Lays children in a strip that scrolls sideways and shows a button at each side where content is
 * hidden. Buttons, arrow keys, wheel and dragging all just move the strip's own scroll position.
 * Its scroll event then runs `measure`, which decides which buttons are drawn. `useDrag` keeps its
 * state in a ref, so moving the pointer draws nothing by itself.
 */
import { type KeyboardEvent, type PointerEvent, type ReactNode, useCallback, useEffect, useRef, useState } from 'react'
import css from './HorizontalScroller.module.css'
import { Icon } from '../marks/Icon'

interface HorizontalScrollerProps {
  children: ReactNode
  itemCount: number
  previousLabel: string
  nextLabel: string
  className?: string
  scrollerClassName?: string
}

/** From this many pixels on a press is a drag. */
const DRAG = 4

/** A strip that scrolls sideways: by its buttons, the arrow keys, the wheel, and by dragging. */
export function HorizontalScroller(props: HorizontalScrollerProps) {
  const { children, itemCount, previousLabel, nextLabel, className = '', scrollerClassName = '' } = props
  const strip = useRef<HTMLDivElement>(null)
  const [hidden, setHidden] = useState({ before: false, after: false })
  const measure = useCallback((): void => {
    const { scrollLeft, clientWidth, scrollWidth } = strip.current!
    // Scroll positions can be fractions, so up to one pixel counts as having reached the end.
    const [before, after] = [scrollLeft > 1, scrollWidth - clientWidth - scrollLeft > 1]
    // Handing back the known object when nothing changed spares a new drawing at each scroll
    // event.
    setHidden((known) => (known.before === before && known.after === after ? known : { before, after }))
  }, [])
  useEffect(() => {
    const observer = new ResizeObserver(measure)
    observer.observe(strip.current!)
    // The observer sees the strip's own box, not the width of its content. A new `itemCount`
    // therefore starts a new observer, whose first report measures again.
    return () => observer.disconnect()
  }, [measure, itemCount])

  useEffect(() => {
    const element = strip.current!
    const handleWheel = (event: WheelEvent): void => {
      // A mostly vertical movement is left to the page.
      if (Math.abs(event.deltaX) <= Math.abs(event.deltaY)) return
      const before = element.scrollLeft
      element.scrollLeft += event.deltaX
      // At either end nothing moves, and the event keeps its usual effect.
      if (element.scrollLeft !== before) event.preventDefault()
    }
    // React's own listener may not prevent anything
    element.addEventListener('wheel', handleWheel, { passive: false })
    return () => element.removeEventListener('wheel', handleWheel)
  }, [])

  const step = (direction: -1 | 1): void => {
    const { clientWidth } = strip.current!
    // Nearly one width, so that some of what was seen stays in view: a strip of 400 moves by 364,
    // one of 100 by the minimum of 120.
    strip.current!.scrollBy({ left: direction * Math.max(clientWidth - 36, 120), behavior: 'smooth' })
  }
  const handleKeyDown = (event: KeyboardEvent): void => {
    // Keys pressed in a control inside the strip belong to that control.
    if (event.target !== strip.current || (event.key !== 'ArrowLeft' && event.key !== 'ArrowRight')) return
    event.preventDefault()
    step(event.key === 'ArrowLeft' ? -1 : 1)
  }
  const drag = useDrag(strip)
  return (
    <div className={`${css.box} ${className}`.trim()}>
      {hidden.before && (
        <button type="button" className={css.previous} aria-label={previousLabel} onClick={() => step(-1)}>
          <Icon name="chevron" size={16} />
        </button>
      )}
      <div
        ref={strip}
        tabIndex={0}
        className={`${css.strip} ${scrollerClassName}`.trim()}
        onScroll={measure}
        onKeyDown={handleKeyDown}
        {...drag}
      >
        {children}
      </div>
      {hidden.after && (
        <button type="button" className={css.next} aria-label={nextLabel} onClick={() => step(1)}>
          <Icon name="chevron" size={16} />
        </button>
      )}
    </div>
  )
}

function useDrag(strip: React.RefObject<HTMLDivElement | null>) {
  const press = useRef<{ x: number; y: number; left: number; isDrag: boolean }>(undefined)
  // A finished drag is kept until the click that follows it, which `onClickCapture` has to
  // recognise; a plain press is forgotten here.
  const end = (): void => void (press.current &&= press.current.isDrag ? press.current : undefined)
  return {
    onPointerDown({ button, pointerType, clientX, clientY }: PointerEvent) {
      press.current = undefined
      // Touch scrolls the strip natively.
      if (button !== 0 || pointerType === 'touch') return
      press.current = { x: clientX, y: clientY, left: strip.current!.scrollLeft, isDrag: false }
    },
    onPointerMove({ buttons, clientX, clientY }: PointerEvent) {
      const { current } = press
      if (!current || buttons !== 1) return
      const [across, down] = [clientX - current.x, clientY - current.y]
      // Once set, it holds until the press ends, even if the pointer comes back to where it
      // started.
      if (Math.abs(across) > DRAG && Math.abs(across) > Math.abs(down)) current.isDrag = true
      // Counted from the start of the press, so steps don't add up errors: from 200, a pointer 30
      // to the right gives 170.
      if (current.isDrag) strip.current!.scrollTo({ left: current.left - across })
    },
    onPointerUp: end,
    onPointerCancel: end,
    /** The click that ends a drag isn't meant for what lies under it. */
    onClickCapture(event: React.MouseEvent) {
      if (press.current?.isDrag) event.stopPropagation()
      press.current = undefined
    },
    // The browser's own dragging of a link or picture would cut off the pointer's movements.
    onDragStart: (event: React.DragEvent) => event.preventDefault(),
  }
}
