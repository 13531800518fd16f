import { type CSSProperties, memo, useMemo, useState } from 'react'
import { openLink } from '../../../shell/openLink'
import { ChartView } from '../charts/Chart'
import { ManyShapes } from './ManyShapes'
import { findRuns } from './manyShapes'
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
  /** How large its pixels are shown. */
  scale: number
}

/** A slide in its own size. Whatever the file holds is text, a picture or a drawing here, never markup. */
export function SlideView({ slide: { background, shapes }, width, height, scale }: SlideViewProps) {
  const [isLive, setLive] = useState(false)
  const runs = useMemo(() => (isLive ? [{ shapes, isMany: false }] : findRuns(shapes)), [shapes, isLive])
  const handleFailure = (error: unknown): void => {
    console.warn('The shapes of a slide are drawn one by one:', error)
    setLive(true)
  }
  return (
    <>
      {background && (
        <div className={css.shape} style={{ width, height }}>
          <ShapeOutline outline={`M0 0H${width}V${height}H0Z`} place={{ width, height }} fill={background} />
        </div>
      )}
      {runs.map((run, index) =>
        run.isMany ? (
          <ManyShapes
            key={index}
            shapes={run.shapes}
            width={width}
            height={height}
            scale={scale}
            onFail={handleFailure}
          />
        ) : (
          <Shapes key={index} shapes={run.shapes} />
        ),
      )}
    </>
  )
}

/** A map or a drawing may have thousands: so many are added at once. */
const STEP = 200

function Shapes({ shapes }: Pick<Slide, 'shapes'>) {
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
