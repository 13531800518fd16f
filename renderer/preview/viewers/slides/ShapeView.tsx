import { type CSSProperties, memo } from 'react'
import { openLink } from '../../../shell/openLink'
import { ChartView } from '../charts/Chart'
import { ShapeOutline } from '../shapes/ShapeOutline'
import type { Shape } from './readSlide'
import css from './slides.module.css'
import { SlideTableView } from './SlideTableView'
import { SlideTextView } from './SlideTextView'
import { useSteps } from '../../../shell/useSteps'

/** A map or a drawing may have thousands: so many are added at once. */
const STEP = 200

export function Shapes({ shapes }: { shapes: Shape[] }) {
  const count = useSteps(shapes.length, STEP)
  return shapes.slice(0, count).map((shape, index) => <ShapeView key={index} shape={shape} />)
}

export const ShapeView = memo(function ShapeView({ shape }: { shape: Shape }) {
  const { place, name, outline, fill, line, text, shapes, table, chart, link } = shape
  const { x, y, width, height, turn } = place
  const style: CSSProperties = {
    position: 'absolute',
    left: x,
    top: y,
    width,
    height,
    transform: turn ? `rotate(${turn}deg)` : undefined,
  }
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
        <div style={{ position: 'absolute', inset: 0 }}>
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
