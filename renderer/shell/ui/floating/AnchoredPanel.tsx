import { autoUpdate, computePosition, flip, offset, shift } from '@floating-ui/dom'
import { type KeyboardEvent, type ReactNode, useEffectEvent, useLayoutEffect, useRef } from 'react'
import { createPortal } from 'react-dom'
import css from './AnchoredPanel.module.css'

interface AnchoredPanelProps {
  label: string
  /** What it belongs to. It opens beside it, and gives the focus back to it. */
  anchor: HTMLElement
  /** It holds something that the user would lose: neither a press outside nor Escape closes it. */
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
    // it doesn't follow a growing answer: its buttons would move away under the pointer
    const stopPlacing = autoUpdate(anchor, panel, () => void placeBeside(panel, anchor), { layoutShift: false })
    panel.focus()
    anchor.toggleAttribute('data-panel', true)
    const press = (event: Event): void => handlePress(event)
    document.addEventListener('pointerdown', press, true)
    return () => {
      stopPlacing()
      anchor.toggleAttribute('data-panel', false)
      document.removeEventListener('pointerdown', press, true)
      // what was pressed outside must not move away under the pointer
      if (panel.contains(document.activeElement)) anchor.focus({ preventScroll: true })
    }
  }, [anchor])

  const handleKey = (event: KeyboardEvent<HTMLElement>): void => {
    if (event.key === 'Tab') keepInside(event)
    if (event.key !== 'Escape') return
    event.stopPropagation()
    if (!stays) onClose()
  }
  return createPortal(
    <div ref={box} role="dialog" aria-label={label} tabIndex={-1} className={css.panel} onKeyDown={handleKey}>
      {children}
    </div>,
    document.body,
  )
}

const CONTROLS = 'a[href], button:enabled, input:enabled, textarea:enabled, [tabindex="0"]'

/** After the last control comes the first one: the rest of the page would follow from its beginning. */
function keepInside(event: KeyboardEvent<HTMLElement>): void {
  const { currentTarget: panel, shiftKey } = event
  const controls = [...panel.querySelectorAll<HTMLElement>(CONTROLS)]
  const [edge, next] = shiftKey ? [controls[0], controls.at(-1)] : [controls.at(-1), controls[0]]
  const isLeaving = document.activeElement === edge || (shiftKey && document.activeElement === panel)
  if (!isLeaving || !next) return
  event.preventDefault()
  next.focus()
}

/** Below the anchor, above it where there is more room, and never over the window's edge. */
async function placeBeside(panel: HTMLElement, anchor: HTMLElement): Promise<void> {
  if (!anchor.isConnected) return // far away by now, and not drawn
  const { x, y } = await computePosition(anchor, panel, {
    strategy: 'fixed',
    placement: 'bottom-start',
    middleware: [
      offset(GAP),
      flip({ padding: GAP, crossAxis: false, flipAlignment: false }),
      shift({ padding: GAP, crossAxis: true }),
    ],
  })
  Object.assign(panel.style, { left: `${x}px`, top: `${y}px` })
}
