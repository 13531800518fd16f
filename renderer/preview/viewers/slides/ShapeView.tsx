/*
 * Turns shapes that have been read into positioned HTML elements. A list goes through Shapes,
 * which renders a growing front part of it, and ShapeView sets one shape into its box and stacks
 * outline, table, chart and text there. Groups lead back to Shapes, so the tree of elements
 * follows the nesting of groups. On the way down a context carries whether the surrounding groups
 * mirror what they hold.
 */
import { createContext, type CSSProperties, memo, useContext } from 'react'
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

/** Whether the groups around a shape turn it into its mirror image: its words stay readable. */
const MirroredContext = createContext(false)

export function Shapes({ shapes }: { shapes: Shape[] }) {
  const count = useSteps(shapes.length, STEP)
  return shapes.slice(0, count).map((shape, index) => <ShapeView key={index} shape={shape} />)
}

export const ShapeView = memo(function ShapeView({ shape }: { shape: Shape }) {
  const { place, name, outline, fill, line, text, textInsets = [], shapes, table, chart, link } = shape
  const { x, y, width, height, turn, isFlippedAcross, isFlippedDown } = place
  // Texts under mirroring groups get a scaleX(-1) of their own, and the two cancel out. Flips of
  // the shape itself aren't in this value: its outline gets them with place.
  const isMirrored = useContext(MirroredContext)
  const style: CSSProperties = {
    position: 'absolute',
    left: x,
    top: y,
    width,
    height,
    transform: turn ? `rotate(${turn}deg)` : undefined,
  }
  if (shapes) {
    const flip = `scale(${isFlippedAcross ? -1 : 1}, ${isFlippedDown ? -1 : 1})`
    // Two flips together are a half turn, not a mirror image, and a mirrored group within a
    // mirrored group reads normally again. So the flag changes only when one of the two flips is
    // set: true from above and a flip across alone give false. In the transform the right part
    // acts first, so the content is flipped before it is turned.
    return (
      <div className={css.shape} style={{ ...style, transform: `rotate(${turn}deg) ${flip}` }}>
        <MirroredContext value={isMirrored !== (isFlippedAcross !== isFlippedDown)}>
          <Shapes shapes={shapes} />
        </MirroredContext>
      </div>
    )
  }
  // as offices do it: the words of a shape that stands on its head do so, too
  const turns = [...(isMirrored ? ['scaleX(-1)'] : []), ...(isFlippedDown ? ['rotate(180deg)'] : [])]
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
        <div
          style={{
            position: 'absolute',
            inset: textInsets.map((inset) => `${inset}px`).join(' ') || 0,
            transform: turns.join(' ') || undefined,
          }}
        >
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
