import { useEffect, useRef } from 'react'
import { showPictures } from '../pictures'
import { decodeText } from './decodeText'
import { UnreadableFile } from './failure'
import { isDrawable } from './office/isDrawable'
import { SVG } from './office/parts'
import type { ViewerProps } from './viewers'
import css from './viewers.module.css'

/** A picture can't do anything as long as it is shown as one, not even a drawing with scripts. */
export default function PictureView({ name, ext, data, onDrawn, onFail }: ViewerProps) {
  const picture = useRef<HTMLImageElement>(null)
  useEffect(() => {
    if (ext === 'svg' && !isDrawable(decodeText(data))) return onFail(new UnreadableFile('swelling'))
    const type = ext === 'svg' ? SVG : ''
    const address = URL.createObjectURL(new Blob([data], { type }))
    picture.current!.src = address
    return () => URL.revokeObjectURL(address)
  }, [data, ext, onFail])
  const handleClick = (): void => showPictures([{ url: picture.current!.src, fileName: name }])
  return (
    <div className={css.pictureSpace}>
      <button type="button" aria-label={`放大 ${name}`} onClick={handleClick}>
        <img ref={picture} alt={name} onLoad={onDrawn} onError={() => onFail(new UnreadableFile('damaged'))} />
      </button>
    </div>
  )
}
