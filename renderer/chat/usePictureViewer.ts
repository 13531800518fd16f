import type { MouseEvent } from 'react'
import { showPictures } from '../preview'

/** Shows the pictures of answers over the whole page when they are clicked. */
export const usePictureViewer = () => ({ handleClick })

function handleClick({ target }: MouseEvent): void {
  if (!(target instanceof HTMLImageElement) || !target.src || target.src.startsWith('data:')) return
  if (!target.closest('a')) showPictures([{ url: target.src, fileName: target.alt }])
}
