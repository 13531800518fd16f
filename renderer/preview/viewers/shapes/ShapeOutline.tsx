import { useId } from 'react'
import type { Fill, Line } from '../office/fills'
import { MissingPicture } from './MissingPicture'
import { usePicture } from './pictures'

interface ShapeOutlineProps {
  /** SVG path. */
  outline: string
  place: { width: number; height: number; isFlippedAcross?: boolean; isFlippedDown?: boolean }
  fill?: Fill
  line?: Line
  name?: string
}

/** A shape with what fills it and the line around it. */
export function ShapeOutline({ outline, place, fill, line, name }: ShapeOutlineProps) {
  const id = useId()
  const { width, height, isFlippedAcross, isFlippedDown } = place
  const picture = usePicture(fill?.kind === 'picture' ? fill.path : undefined)
  const paint = fill?.kind === 'color' ? fill.color : fill?.kind === 'gradient' ? `url(#${id}f)` : 'none'
  if (paint === 'none' && picture === undefined && !line) return null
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
      {fill?.kind === 'gradient' && <Gradient id={`${id}f`} fill={fill} />}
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
      <path d={outline} fill={paint} fillRule="evenodd" />
      {picture === '' && (
        <foreignObject width={width} height={height}>
          <MissingPicture />
        </foreignObject>
      )}
      {picture && fill?.kind === 'picture' && (
        <>
          <clipPath id={`${id}c`}>
            <path d={outline} clipRule="evenodd" />
          </clipPath>
          <g clipPath={`url(#${id}c)`} opacity={fill.opacity}>
            <Cropped address={picture} fill={fill} width={width} height={height} />
          </g>
        </>
      )}
      {line && (
        <path
          d={outline}
          fill="none"
          stroke={line.color}
          strokeWidth={line.width}
          strokeDasharray={line.dashes}
          markerStart={line.startsWithArrow ? `url(#${id}a)` : undefined}
          markerEnd={line.endsWithArrow ? `url(#${id}a)` : undefined}
        />
      )}
    </svg>
  )
}

function Gradient({ id, fill }: { id: string; fill: Fill & { kind: 'gradient' } }) {
  const stops = fill.stops.map(({ at, color }, index) => <stop key={index} offset={at} stopColor={color} />)
  if (fill.isRound) return <radialGradient id={id}>{stops}</radialGradient>
  const angle = (fill.angle / 180) * Math.PI
  const [x, y] = [Math.cos(angle) / 2, Math.sin(angle) / 2]
  return (
    <linearGradient id={id} x1={0.5 - x} y1={0.5 - y} x2={0.5 + x} y2={0.5 + y}>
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

function Cropped({ address, fill: { crop, isTiled }, width, height }: CroppedProps) {
  if (isTiled)
    return (
      <foreignObject width={width} height={height}>
        <div style={{ height: '100%', background: `url("${address}")` }} />
      </foreignObject>
    )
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
