/*
 * Draws a shape as SVG from a list of paths, each of which may be filled, lined or both. Colours
 * and gradients are put on each path by itself, while a picture is laid down once and clipped to
 * all filled paths together. `Gradient` supplies what the paths refer to by id, `Cropped` places
 * the picture, and the lines are drawn over it.
 */
import { Fragment, useId } from 'react'
import { type Fill, type Line, shaded } from '../office/fills'
import { MissingPicture } from './MissingPicture'
import type { OutlinePart } from './outlines'
import { usePicture } from './pictures'

/**
 * With a `name` the shape is an image to screen readers, without one it is hidden from them.
 */
interface ShapeOutlineProps {
  outline: OutlinePart[]
  /**
   * Flipping mirrors the finished drawing, so everything inside is computed as if there were none.
   * A straight line may have no width or height: the drawing is then 1 wide or high and may reach
   * beyond that.
   */
  place: { width: number; height: number; isFlippedAcross?: boolean; isFlippedDown?: boolean }
  fill?: Fill
  line?: Line
  name?: string
}

/** A shape with what fills it and the line around it. */
export function ShapeOutline({ outline, place, fill, line, name }: ShapeOutlineProps) {
  // Ids hold for the whole document, so two shapes must not share those of their gradients, clip
  // paths and arrows.
  const id = useId()
  const { width, height, isFlippedAcross, isFlippedDown } = place
  // Called without a picture, too, since hooks have to run in each rendering.
  const picture = usePicture(fill?.kind === 'picture' ? fill.path : undefined)
  const isPainted = fill?.kind === 'color' || fill?.kind === 'gradient'
  // As long as there is no answer about the picture, a shape without a line shows nothing, and one
  // with a line shows only that.
  if (!isPainted && picture === undefined && !line) return null
  // 0 is a shade like others; only parts without any stay unfilled.
  const filled = outline.filter(({ shade }) => shade !== undefined)
  return (
    <svg
      width={Math.max(width, 1)}
      height={Math.max(height, 1)}
      role={name ? 'img' : undefined}
      aria-label={name}
      aria-hidden={name ? undefined : true}
      style={{
        display: 'block',
        overflow: 'visible',
        transform:
          isFlippedAcross || isFlippedDown
            ? `scale(${isFlippedAcross ? -1 : 1}, ${isFlippedDown ? -1 : 1})`
            : undefined,
      }}
    >
      {fill?.kind === 'gradient' &&
        [...new Set(filled.map(({ shade = 0 }) => shade))].map((shade) => (
          <Gradient key={shade} id={`${id}f${shade}`} fill={shaded(fill, shade)} width={width} height={height} />
        ))}
      {line && (
        <marker
          id={`${id}a`}
          viewBox="0 0 10 10"
          refX="8"
          refY="5"
          markerWidth="5"
          markerHeight="5"
          orient="auto-start-reverse"
        >
          <path d="M0 0L10 5L0 10Z" fill={line.color} />
        </marker>
      )}
      {picture === '' && (
        <foreignObject width={width} height={height}>
          <MissingPicture />
        </foreignObject>
      )}
      {picture && fill?.kind === 'picture' && (
        <>
          <clipPath id={`${id}c`}>
            {filled.map(({ path }, index) => (
              <path key={index} d={path} clipRule="evenodd" />
            ))}
          </clipPath>
          <g clipPath={`url(#${id}c)`} opacity={fill.opacity}>
            <Cropped address={picture} fill={fill} width={width} height={height} />
          </g>
        </>
      )}
      {outline.map(({ path, shade, hasLine }, index) => {
        // lines that end where they began have no ends
        const [start, end] = path.endsWith('Z') ? [] : [line?.startsWithArrow, line?.endsWithArrow]
        // The fill comes first, as it would otherwise cover the inner half of the line. By the
        // even-odd rule a path inside another one leaves a hole. The id of a gradient is made of
        // the shade here just as where it is defined.
        return (
          <Fragment key={index}>
            {isPainted && shade !== undefined && (
              <path
                d={path}
                fill={fill.kind === 'color' ? shaded(fill, shade).color : `url(#${id}f${shade})`}
                fillRule="evenodd"
              />
            )}
            {line && hasLine && (
              <path
                d={path}
                fill="none"
                stroke={line.color}
                strokeWidth={line.width}
                strokeDasharray={line.dashes}
                markerStart={start ? `url(#${id}a)` : undefined}
                markerEnd={end ? `url(#${id}a)` : undefined}
              />
            )}
          </Fragment>
        )
      })}
    </svg>
  )
}

interface GradientProps {
  id: string
  fill: Fill & { kind: 'gradient' }
  /** Of the whole shape: each of its parts shows its part of the gradient. */
  width: number
  height: number
}

function Gradient({ id, fill, width, height }: GradientProps) {
  // Described in a square of 1 by 1 and then stretched to the shape, so a round gradient becomes
  // an ellipse in a wide one. By default it would be fitted to each path instead.
  const whole = { id, gradientUnits: 'userSpaceOnUse', gradientTransform: `scale(${width} ${height})` }
  const stops = fill.stops.map(({ at, color }, index) => <stop key={index} offset={at} stopColor={color} />)
  if (fill.isRound)
    return (
      <radialGradient {...whole} cx={0.5} cy={0.5} r={0.5}>
        {stops}
      </radialGradient>
    )
  const angle = (fill.angle / 180) * Math.PI
  // The gradient runs through the middle. An angle of 0 gives 0.5 and 0, from the left edge to the
  // right; 90 runs from top to bottom, as y grows downwards. At 45 it goes from about 0.15 to 0.85
  // both ways, and the corners beyond keep the outermost colours.
  const [x, y] = [Math.cos(angle) / 2, Math.sin(angle) / 2]
  return (
    <linearGradient {...whole} x1={0.5 - x} y1={0.5 - y} x2={0.5 + x} y2={0.5 + y}>
      {stops}
    </linearGradient>
  )
}

interface CroppedProps {
  address: string
  fill: Fill & { kind: 'picture' }
  width: number
  height: number
}

/**
 * Crops by enlarging: the whole picture is made so large that the wanted part fills the shape, and
 * the clip path around it hides the rest.
 */
function Cropped({ address, fill: { crop, isTiled }, width, height }: CroppedProps) {
  // A CSS background repeats the picture in its own size; `crop` has no effect here.
  if (isTiled)
    return (
      <foreignObject width={width} height={height}>
        <div style={{ height: '100%', background: `url("${address}")` }} />
      </foreignObject>
    )
  // Crops are shares of the picture. In a shape 200 wide with 0.25 off at the left and right, the
  // picture becomes 200 / 0.5 = 400 wide and begins at -100. If nothing is left between the crops,
  // 1 takes the place of the 0 that can't divide.
  const [across, down] = [width / (1 - crop.left - crop.right || 1), height / (1 - crop.top - crop.bottom || 1)]
  return (
    <image
      href={address}
      x={-crop.left * across}
      y={-crop.top * down}
      width={across}
      height={down}
      preserveAspectRatio="none"
    />
  )
}
