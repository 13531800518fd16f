import { autoUpdate, computePosition, flip, hide, offset, type Placement, shift } from '@floating-ui/dom'
import { type RefObject, useEffectEvent, useLayoutEffect } from 'react'

interface FloatingOptions {
  placement?: Placement
  /** What the place scrolls with. */
  within?: Element
  /** Another value: the place may be another one. */
  changes?: unknown
}

/** Keeps an element beside a place, whole inside the window, and hides it when the place is scrolled away. */
export function useFloating(
  floating: RefObject<HTMLElement | null>,
  place: Element | (() => DOMRect),
  { placement = 'bottom-start', within, changes }: FloatingOptions = {},
): void {
  const rect = useEffectEvent(() => (place instanceof Element ? place.getBoundingClientRect() : place()))
  useLayoutEffect(() => {
    const element = floating.current
    if (!element) return
    const reference = { getBoundingClientRect: () => rect(), contextElement: within }
    // beside the text, not over the assistant
    const boundary = within?.closest('#zelv-editor-body') ?? undefined
    const middleware = [
      offset(8),
      flip({ padding: 8, boundary }),
      // a selection may be longer than the screen, and a menu higher than what is left of it at either side
      shift({ padding: 8, boundary, crossAxis: true }),
      hide(),
    ]
    const update = async (): Promise<void> => {
      const { x, y, middlewareData } = await computePosition(reference, element, {
        strategy: 'fixed',
        placement,
        middleware,
      })
      const visibility = middlewareData.hide?.referenceHidden ? 'hidden' : ''
      Object.assign(element.style, { left: `${x}px`, top: `${y}px`, visibility })
    }
    return autoUpdate(reference, element, () => void update())
  }, [floating, placement, within, changes])
}
