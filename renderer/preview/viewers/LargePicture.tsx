import { useEffect, useRef } from 'react'
import type { PictureQuestion } from './picture.worker'
import css from './viewers.module.css'

interface LargePictureProps {
  name: string
  picture: Blob
  onDrawn: () => void
  onFail: () => void
}

/** An element for pictures takes all bytes of one over at once, which holds the page up. A worker reads them without. */
export function LargePicture({ name, picture, onDrawn, onFail }: LargePictureProps) {
  const place = useRef<HTMLSpanElement>(null)
  useEffect(() => {
    const element = document.createElement('canvas')
    element.role = 'img'
    element.ariaLabel = name
    place.current!.replaceChildren(element)
    const canvas = element.transferControlToOffscreen()
    const worker = new Worker(new URL('./picture.worker.ts', import.meta.url), { type: 'module' })
    worker.onmessage = ({ data: isDrawn }: MessageEvent<boolean>) => (isDrawn ? onDrawn() : onFail())
    worker.onerror = onFail
    const longest = Math.max(screen.width, screen.height) * devicePixelRatio
    worker.postMessage({ picture, canvas, longest } satisfies PictureQuestion, [canvas])
    // what it has drawn is its own
    return () => worker.terminate()
  }, [name, picture, onDrawn, onFail])
  return <span ref={place} className={css.largePicture} />
}
