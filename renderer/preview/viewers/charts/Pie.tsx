/*
 * Draws one layer as SVG slices, a pie from its first series alone and rings from all of them, the
 * first series innermost. Each value takes its share of a full turn, clockwise from the top, by
 * its size without sign, so figures below zero get slices too. Missing and zero values draw
 * nothing.
 */
import { formatNumber } from '../office/formatNumber'
import type { ChartLayer } from './readChart'
import type { Box } from './shapes'

interface PieProps {
  layer: ChartLayer
  categories: string[]
  box: Box
}

/** In pixels, along the edge. */
const LEAST_SLICE = 1

/** With white lines between more slices nothing else would show. */
const MOST_PARTED = 200

/** A pie, or rings around one another. */
export function Pie({ layer: { kind, series }, categories, box }: PieProps) {
  const [x, y] = [(box.left + box.right) / 2, (box.top + box.bottom) / 2]
  const radius = Math.max(4, Math.min(box.right - box.left, box.bottom - box.top) / 2 - 8)
  const rings = kind === 'pie' ? series.slice(0, 1) : series
  const hole = kind === 'pie' ? 0 : radius * 0.5
  // With a radius of 100 and two series the hole is 50 and each ring 25 broad: 50 to 75, then 75
  // to 100.
  const breadth = (radius - hole) / Math.max(1, rings.length)
  return rings.map(({ values, color, pointColors, labels, format }, ring) => {
    // A series of nothing but zeros would divide by zero; with 1 each share is 0 and nothing is
    // drawn.
    const sum = values.reduce<number>((all, value) => all + Math.abs(value ?? 0), 0) || 1
    const [inner, outer] = [hole + ring * breadth, hole + (ring + 1) * breadth]
    let turn = 0
    let drawn = 0
    return values.map((value = 0, index) => {
      const share = Math.abs(value) / sum
      // "turn" moves on with each value, "drawn" only with slices that are shown. So slices too
      // thin to draw add up until one fills a pixel: at an outer radius of 100, shares of 0.001
      // are 0.63 pixels long, and the second draws both.
      const [from, to] = [drawn, (turn += share)]
      // hundreds of slices may share a pixel
      if (share === 0 || (to - from) * 2 * Math.PI * outer < LEAST_SLICE) return null
      drawn = to
      const at = (part: number, distance: number): string => {
        const angle = part * 2 * Math.PI
        return `${x + Math.sin(angle) * distance} ${y - Math.cos(angle) * distance}`
      }
      // a whole ring would end where it begins, and be nothing
      const end = Math.min(to, from + 0.99999)
      const isLarge = share > 0.5 ? 1 : 0
      const path = `M${at(from, outer)}A${outer} ${outer} 0 ${isLarge} 1 ${at(end, outer)}L${at(end, inner)}A${inner} ${inner} 0 ${isLarge} 0 ${at(from, inner)}Z`
      const [labelX, labelY] = at((from + to) / 2, kind === 'pie' ? radius * 0.68 : (inner + outer) / 2).split(' ')
      const texts = {
        percent: `${Math.round(share * 100)}%`,
        value: formatNumber(format, value),
        name: categories[index] ?? '',
      }
      return (
        <g key={`${ring}/${index}`}>
          <path d={path} fill={pointColors[index] ?? color} stroke={values.length > MOST_PARTED ? 'none' : '#fff'} />
          {labels && share > 0.03 && (
            <text
              x={labelX}
              y={labelY}
              dy={4}
              textAnchor="middle"
              fill="#fff"
              stroke="#0006"
              strokeWidth={2}
              paintOrder="stroke"
            >
              {texts[labels]}
            </text>
          )}
        </g>
      )
    })
  })
}
