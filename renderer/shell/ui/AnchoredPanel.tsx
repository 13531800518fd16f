import { type KeyboardEvent, type ReactNode, useEffectEvent, useLayoutEffect, useRef } from 'react'
import css from './AnchoredPanel.module.css'

interface AnchoredPanelProps {
  label: string
  /** What it belongs to. It opens beside it, and gives the focus back to it. */
  anchor: HTMLElement
  /** It holds something that the user would lose: a press outside doesn't close it. */
  stays?: boolean
  children: ReactNode
  onClose: () => void
}

/** From the window's edges and from the anchor. */
const GAP = 8

/** A small panel over the page, always whole inside the window. */
export function AnchoredPanel({ label, anchor, stays = false, children, onClose }: AnchoredPanelProps) {
  const box = useRef<HTMLDivElement>(null)
  const handlePress = useEffectEvent(({ target }: Event) => {
    if (!stays && target instanceof Node && !box.current?.contains(target)) onClose()
  })
  useLayoutEffect(() => {
    const panel = box.current
    if (!panel) return
    panel.showPopover()
    const place = (): void => placeBeside(panel, anchor)
    place()
    panel.focus()
    const sizes = new ResizeObserver(place)
    sizes.observe(panel)
    sizes.observe(document.documentElement)
    const press = (event: Event): void => handlePress(event)
    document.addEventListener('pointerdown', press, true)
    return () => {
      sizes.disconnect()
      document.removeEventListener('pointerdown', press, true)
      if (panel.contains(document.activeElement)) anchor.focus()
    }
  }, [anchor])

  const handleKey = (event: KeyboardEvent): void => {
    if (event.key !== 'Escape') return
    event.stopPropagation()
    onClose()
  }
  return (
    <div
      ref={box}
      popover="manual"
      role="dialog"
      aria-label={label}
      tabIndex={-1}
      className={css.panel}
      onKeyDown={handleKey}
    >
      {children}
    </div>
  )
}

/** Below the anchor, above it where there is more room, and never over the window's edge. */
function placeBeside(panel: HTMLElement, anchor: HTMLElement): void {
  const { left, top, bottom } = anchor.getBoundingClientRect()
  const { offsetWidth: width, offsetHeight: height } = panel
  const { clientWidth, clientHeight } = document.documentElement
  const fitsBelow = bottom + GAP + height <= clientHeight - GAP
  const wanted = fitsBelow ? bottom + GAP : top - GAP - height
  const within = (value: number, most: number): string => `${Math.max(GAP, Math.min(value, most - GAP))}px`
  panel.style.top = within(wanted, clientHeight - height)
  panel.style.left = within(left, clientWidth - width)
}
