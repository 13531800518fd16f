/*
 * Lays an SVG over a picture to outline regions of it, and opens the picture in the preview on a
 * click. The outlines wait for the load event, which reveals the natural size; using that as the
 * viewBox lets the regions keep the picture's own pixels at any displayed size. Corners may come
 * in either order: [30, 40, 10, 20] gives a 20 by 20 rectangle at 10, 20.
 */
import { useState } from 'react'
import { showPictures } from '../../preview'
import css from './source.module.css'

interface OutlinedPictureProps {
  address: string
  /** Left, top, right and bottom in the picture's pixels. */
  regions: readonly number[][]
}

/** A picture on which the cited parts are outlined. */
export function OutlinedPicture({ address, regions }: OutlinedPictureProps) {
  // Undefined until the picture has loaded, and no outline is drawn before that.
  const [size, setSize] = useState<{ width: number; height: number }>()
  const [failed, setFailed] = useState(false)
  if (failed) return <p role="alert">图片没能打开</p>
  return (
    <button
      type="button"
      aria-label="放大图片"
      className={css.picture}
      onClick={() => showPictures([{ url: address, fileName: '来源图片' }])}
    >
      <img
        src={address}
        alt=""
        onLoad={({ currentTarget }) =>
          setSize({ width: currentTarget.naturalWidth, height: currentTarget.naturalHeight })
        }
        onError={() => setFailed(true)}
      />
      {size && (
        <svg viewBox={`0 0 ${size.width} ${size.height}`} aria-hidden="true">
          {regions.map(([left = 0, top = 0, right = 0, bottom = 0], index) => (
            <rect
              key={index}
              x={Math.min(left, right)}
              y={Math.min(top, bottom)}
              width={Math.abs(right - left)}
              height={Math.abs(bottom - top)}
            />
          ))}
        </svg>
      )}
    </button>
  )
}
