import type { MouseEvent } from 'react'
import { tell } from '../shell/host'

/** Small windows have no room for the pictures of answers: those open in a window of their own. */
export function openPressedPicture({ target }: MouseEvent<HTMLElement>): void {
  if (target instanceof HTMLImageElement && target.src && target.closest('.markdown-body')) {
    tell('image-viewer:open', target.src)
  }
}
