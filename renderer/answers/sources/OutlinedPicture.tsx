import { AnswerPicture } from '../media/AnswerPicture'
import css from './source.module.css'

interface OutlinedPictureProps {
  address: string
  /** Left, top, right and bottom in the picture's pixels. */
  regions: readonly number[][]
}

/** A picture on which the cited parts are outlined. */
export const OutlinedPicture = ({ address, regions }: OutlinedPictureProps) => (
  <AnswerPicture address={address} name="来源图片" className={css.picture}>
    {({ width, height }) => (
      <svg viewBox={`0 0 ${width} ${height}`} aria-hidden="true">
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
  </AnswerPicture>
)
