import { Image } from 'antd'
import { useState, type MouseEvent, type ReactNode } from 'react'

/** Shows the pictures of answers over the whole page when they are clicked. */
export function usePictureViewer(): { handleClick: (event: MouseEvent) => void; element: ReactNode } {
  const [picture, setPicture] = useState({ src: '', open: false })
  const handleClick = ({ target }: MouseEvent): void => {
    if (!(target instanceof HTMLImageElement) || !target.src || target.src.startsWith('data:')) return
    if (!target.closest('a')) setPicture({ src: target.src, open: true })
  }
  const onOpenChange = (open: boolean): void => setPicture(({ src }) => ({ src, open }))
  return {
    handleClick,
    // without its fading: one that is interrupted by Escape never ends, and the viewer stays over the page
    element: picture.src && <Image hidden preview={{ ...picture, onOpenChange, motionName: '' }} />,
  }
}
