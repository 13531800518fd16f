import { type CSSProperties, memo } from 'react'
import { openLink } from '../../../shell/openLink'
import { ChartView } from '../charts/Chart'
import type { Shape, Slide } from './readSlide'
import { ShapeOutline } from '../shapes/ShapeOutline'
import css from './slides.module.css'
import { SlideTableView } from './SlideTableView'
import { SlideTextView } from './SlideTextView'
import { useSteps } from './useSteps'

interface SlideViewProps {
  slide: Slide
  /** In pixels. */
  width: number
  height: number
}

/** A slide in its own size. Whatever the file holds is text, a picture or a drawing here, never markup. */
export const SlideView = ({ slide: { background, shapes }, width, height }: SlideViewProps) => (
  <>
    {background && (
      <div className={css.shape} style={{ width, height }}>
        <ShapeOutline outline={`M0 0H${width}V${height}H0Z`} place={{ width, height }} fill={background} />
      </div>
    )}
    <Shapes shapes={shapes} />
  </>
)

/** A map or a drawing may have thousands: so many are added at once. */
const STEP = 200

function Shapes({ shapes }: Pick<Slide, 'shapes'>) {
  const count = useSteps(shapes.length, STEP)
  return shapes.slice(0, count).map((shape, index) => <ShapeView key={index} shape={shape} />)
}

export const ShapeView = memo(function ShapeView({ shape }: { shape: Shape }) {
  const { place, name, outline, fill, line, text, shapes, table, chart, link } = shape
  const { x, y, width, height, turn } = place
  const style: CSSProperties = { left: x, top: y, width, height, transform: turn ? `rotate(${turn}deg)` : undefined }
  if (shapes) {
    const flip = `scale(${place.isFlippedAcross ? -1 : 1}, ${place.isFlippedDown ? -1 : 1})`
    return (
      <div className={css.shape} style={{ ...style, transform: `rotate(${turn}deg) ${flip}` }}>
        <Shapes shapes={shapes} />
      </div>
    )
  }
  const content = (
    <>
      {outline && (
        <ShapeOutline
          outline={outline}
          place={place}
          fill={fill}
          line={line}
          name={fill?.kind === 'picture' ? name : undefined}
        />
      )}
      {table && <SlideTableView table={table} />}
      {chart && <ChartView chart={chart} width={width} height={height} isClear />}
      {text && (
        <div className={css.text}>
          <SlideTextView text={text} />
        </div>
      )}
    </>
  )
  if (!link)
    return (
      <div className={css.shape} style={style}>
        {content}
      </div>
    )
  return (
    <button
      type="button"
      aria-label={name}
      className={`${css.shape} ${css.link}`}
      style={style}
      onClick={() => openLink(link)}
    >
      {content}
    </button>
  )
})
