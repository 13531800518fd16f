/**
 * Computes a picture's new size from the handle, the size at the start and the pointer's way since
 * then.
 */
export const HANDLES = ['nw', 'n', 'ne', 'e', 'se', 's', 'sw', 'w'] as const
export type Handle = (typeof HANDLES)[number]

export interface Size {
  width: number
  height: number
}

const LEAST = 50

/** How large a picture gets when a handle is dragged; it keeps its form. */
export function resizedTo(handle: Handle, start: Size, dx: number, dy: number, mostWidth: number): Size {
  const ratio = start.width / start.height
  // Corners follow the horizontal movement alone: "sw" with dx -100 and dy 30 turns 400 into 500.
  const widthFor = (): number => {
    if (handle === 'n') return (start.height - dy) * ratio
    if (handle === 's') return (start.height + dy) * ratio
    return start.width + (handle.includes('w') ? -dx : dx)
  }
  let width = Math.min(widthFor(), mostWidth)
  // The shorter side gets the minimum, and this comes after the limit on the width, so it wins
  // over it.
  if (width < LEAST || width / ratio < LEAST) width = ratio < 1 ? LEAST : LEAST * ratio
  return { width: Math.round(width), height: Math.round(width / ratio) }
}
