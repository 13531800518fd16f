/*
 * Turns a layer of a chart into SVG. `stack` works out the spans of all series together, then each
 * series maps its own to pixels, with `along` for categories and `up` for values. Bars and dots of
 * one colour are gathered in a single path, which keeps the number of elements low. An index
 * without a span gets neither bar nor dot.
 */
import type { ReactNode } from 'react'
import { formatNumber } from '../office/formatNumber'
import type { ChartLayer, ChartSeries } from './readChart'
import { joinSpans, type Span, stack, placeAcross } from './scale'
import { INK, pathThrough, type Place, type Point, thinOut, widthOfText } from './shapes'

interface LayerProps {
  layer: ChartLayer
  along: Place
  up: Place
  /** The room of a category. */
  slot: number
  /**
   * Bars then run sideways: `along` gives their y and `up` their x.
   */
  isLying: boolean
  /** Of letters. */
  size: number
}

interface SeriesProps extends LayerProps {
  one: ChartSeries
  /** Counted from 0 in the layer. */
  order: number
  spans: (Span | undefined)[]
}

/** The bars, lines or areas of a plot. Each series is a component, as thousands of figures take a while. */
export function Layer(props: LayerProps) {
  const { kind, series } = props.layer
  const spans = stack(props.layer)
  // Kinds not named here, scatter among them, become points, with a line, dots or both as the
  // series says.
  const Series = kind === 'bar' || kind === 'column' ? Bars : kind === 'area' ? Area : Points
  return series.map((one, order) => <Series key={order} {...props} one={one} order={order} spans={spans[order]!} />)
}

/** Labels of narrower categories would cover one another. */
const LEAST_SLOT = 16

const isRoomy = (
  { values, format }: ChartSeries,
  index: number,
  room: { width: number; height: number },
  size: number,
): boolean => room.height > size && room.width > widthOfText(formatNumber(format, values[index]), size)

function Bars({ layer: { series, stacking }, one, order, spans, along, up, slot, isLying, size }: SeriesProps) {
  // Stacked bars stand in the same place, so they share the breadth of one.
  const count = stacking ? 1 : series.length
  // Bars fill 70% of the slot: with a slot of 60 and three series, each gets 42 / 3 = 14.
  const breadth = Math.max(1, (slot * 0.7) / count)
  const paths = new ColorPaths()
  const labels: ReactNode[] = []
  // The second argument tells how many whole slots fit into a pixel: 4 for a slot of 0.25, and 0
  // for those wider than 1.
  joinSpans(spans, Math.floor(1 / slot)).forEach((span, index) => {
    if (!span) return
    // lying bars are listed upwards
    const turn = isLying ? count - 1 - order : order
    // Three bars 14 wide are moved by -14, 0 and 14 from the middle of the slot.
    const middle = along(index) + (stacking ? 0 : (turn - (count - 1) / 2) * breadth)
    // `up` may run against the values, as y grows downwards in SVG. Sorting keeps the length from
    // being negative, which the check for room needs.
    const [low, high] = [up(span.from), up(span.to)].toSorted((a, b) => a - b) as [number, number]
    // Neighbours are kept a pixel apart: 14 becomes 13. The least of 0.5 keeps a bar of breadth 1
    // from vanishing.
    const side = { at: middle - breadth / 2, length: Math.max(0.5, breadth - (count > 1 ? 1 : 0)) }
    const shape = isLying
      ? { x: low, width: high - low, y: side.at, height: side.length }
      : { y: low, height: high - low, x: side.at, width: side.length }
    const path = `M${shape.x} ${shape.y}h${shape.width}v${shape.height}h${-shape.width}Z`
    paths.add(one.pointColors[index] ?? one.color, path)
    // Labels of stacked bars lie inside and have to fit; the others stand beyond the end, where
    // the slot alone decides.
    if (!one.labels || slot <= LEAST_SLOT || (stacking && !isRoomy(one, index, shape, size))) return
    const outside = isLying
      ? { x: high + 4, y: middle, dy: size / 3 }
      : { x: middle, y: low - 4, textAnchor: 'middle' as const }
    // The dark rim is painted before the white letters, so they can be read on a light colour too.
    const inside = {
      x: shape.x + shape.width / 2,
      y: shape.y + shape.height / 2,
      dy: size / 3,
      textAnchor: 'middle' as const,
      fill: '#fff',
      stroke: '#0005',
      strokeWidth: 2,
      paintOrder: 'stroke',
    }
    labels.push(
      <text key={index} fontSize={size} {...(stacking ? inside : outside)}>
        {formatNumber(one.format, one.values[index])}
      </text>,
    )
  })
  return (
    <g>
      {paths.draw()}
      {labels}
    </g>
  )
}

function Area({ layer: { stacking }, one, spans, along, up }: SeriesProps) {
  const edge = (end: keyof Span): Point[] =>
    thinOut(spans.map((span, index) => span && [along(index), up(span[end])])).filter((point) => point !== undefined)
  // Goes out along the upper edge and back along the lower one, which closes the shape. Missing
  // points were dropped, so the area runs straight across them.
  const outline = [...edge('to'), ...edge('from').toReversed()]
  return (
    <path
      d={`M${outline.map((point) => point.join(' ')).join('L')}Z`}
      fill={one.color}
      fillOpacity={stacking ? 1 : 0.75}
    />
  )
}

/** In pixels, from the middle. */
const DOT = 3.5
/** So many dots stand close: one within two pixels of another doesn't show. */
const MANY_DOTS = 1000

function Points({ layer: { kind }, one, spans, along, up, slot, size }: SeriesProps) {
  const points = spans.map((span, index): Point | undefined => {
    // Scatter points have places of their own; all others stand at their category.
    const x = kind === 'scatter' ? placeAcross(one, index) : index
    return span && [along(x), up(span.to)]
  })
  const dots = new ColorPaths()
  const taken = new Set<string>()
  if (one.hasDots)
    points.forEach((point, index) => {
      if (!point) return
      const [x, y] = point
      const color = one.pointColors[index] ?? one.color
      if (points.length > MANY_DOTS) {
        // `>> 1` halves and drops the fraction, which makes squares of two pixels: (101.4, 60.2)
        // and (100, 61.9) both give 50 30. The colour belongs to the key, so a dot of another
        // colour isn't lost.
        const place = `${x >> 1} ${y >> 1} ${color}`
        if (taken.has(place)) return
        taken.add(place)
      }
      const half = `a${DOT} ${DOT} 0 1 0`
      // Two half circles: from the left edge 7 pixels to the right, and back again.
      dots.add(color, `M${x - DOT} ${y}${half} ${2 * DOT} 0${half} ${-2 * DOT} 0Z`)
    })
  return (
    <g>
      {one.hasLine && (
        <path
          d={pathThrough(thinOut(points), one.isSmooth)}
          fill="none"
          stroke={one.color}
          strokeWidth={2.25}
          strokeLinejoin="round"
        />
      )}
      {dots.draw()}
      {one.labels &&
        slot > LEAST_SLOT &&
        points.map(
          (point, index) =>
            point && (
              <text key={index} fontSize={size} x={point[0]} y={point[1] - 8} textAnchor="middle" fill={INK}>
                {formatNumber(one.format, one.values[index])}
              </text>
            ),
        )}
    </g>
  )
}

/** Thousands of bars or dots with an element for each colour. */
class ColorPaths {
  /**
   * A map keeps the order in which colours first came, so later colours are painted over earlier
   * ones.
   */
  private readonly parts = new Map<string, string[]>()

  add(color: string, path: string): void {
    const known = this.parts.get(color)
    if (known) known.push(path)
    else this.parts.set(color, [path])
  }

  draw = (): ReactNode[] =>
    [...this.parts].map(([color, paths]) => <path key={color} d={paths.join('')} fill={color} />)
}
