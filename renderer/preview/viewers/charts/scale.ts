import { formatNumber } from '../office/formatNumber'
import type { Chart, ChartAxis, ChartLayer, ChartSeries, Figure } from './readChart'

export interface Scale {
  least: number
  most: number
  ticks: number[]
}

/** Round figures around all that is shown. @param count about so many steps */
function scaleFor(figures: readonly number[], axis: ChartAxis | undefined, count = 6, fromZero = true): Scale {
  let [low, high] = [Infinity, -Infinity]
  for (const figure of figures) [low, high] = [Math.min(low, figure), Math.max(high, figure)]
  if (low > high) [low, high] = [0, 1]
  // differences that would hardly show begin above zero
  if (fromZero || low < (high - low) * 5) [low, high] = [Math.min(low, 0), Math.max(high, 0)]
  if (low === high) high = low + 1
  const [from, to] = [axis?.least ?? low, axis?.most ?? high]
  const rough = (to - from) / count || 1
  const power = 10 ** Math.floor(Math.log10(Math.abs(rough)))
  const step = [1, 2, 5, 10].find((one) => one * power >= rough)! * power
  const least = axis?.least ?? Math.floor(from / step) * step
  const most = Math.max(axis?.most ?? Math.ceil(to / step) * step, least + step / 1e6)
  const first = Math.ceil(least / step - 1e-9) * step
  const ticks = Array.from({ length: Math.floor((most - first) / step + 1e-9) + 1 }, (_, index) => first + index * step)
  return { least, most, ticks }
}

export const labelsOf = ({ ticks }: Scale, axis?: ChartAxis, isPercent = false): string[] =>
  ticks.map((tick) => formatNumber(isPercent ? '0%' : axis?.format || 'General', tick))

export interface Span {
  from: number
  to: number
}

/** Where each figure begins and ends: stacked ones on those before them. Series by series. */
export function stack({ series, stacking }: ChartLayer): (Span | undefined)[][] {
  if (!stacking) return series.map(({ values }) => values.map((to) => (to === undefined ? undefined : { from: 0, to })))
  const sums = new Map<number, number>()
  if (stacking === 'percent')
    for (const { values } of series)
      values.forEach((value, index) => sums.set(index, (sums.get(index) ?? 0) + Math.abs(value ?? 0)))
  const ends = { up: new Map<number, number>(), down: new Map<number, number>() }
  return series.map(({ values }) =>
    values.map((value, index) => {
      if (value === undefined) return undefined
      const end = value < 0 ? ends.down : ends.up
      const from = end.get(index) ?? 0
      const to = from + value / (stacking === 'percent' ? sums.get(index) || 1 : 1)
      end.set(index, to)
      return { from, to }
    }),
  )
}

/** Where more bars stand than there is room for, so many become one that reaches as far. */
export function joinSpans(spans: (Span | undefined)[], count: number): (Span | undefined)[] {
  if (count <= 1) return spans
  const joined: (Span | undefined)[] = Array.from({ length: spans.length })
  spans.forEach((span, index) => {
    const first = index - (index % count)
    const known = joined[first]
    if (span)
      joined[first] = known
        ? { from: Math.min(known.from, span.from, span.to), to: Math.max(known.to, span.from, span.to) }
        : span
  })
  return joined
}

const isFigure = (figure: Figure): figure is number => figure !== undefined && Number.isFinite(figure)

/** The scale of the figures of some layers. */
export function scaleOfLayers(layers: ChartLayer[], axis?: ChartAxis): Scale {
  const figures = layers.flatMap((layer) => stack(layer).flatMap((spans) => spans.map((span) => span?.to)))
  const isLined = layers.every(({ kind }) => kind === 'line' || kind === 'scatter')
  return scaleFor(figures.filter(isFigure), axis, 6, !isLined)
}

/** Where a point of a scatter chart stands: beside the others where its place is a word, or nowhere given. */
export const placeAcross = ({ across }: ChartSeries, index: number): number => across?.[index] ?? index + 1

export const scaleAcross = ({ layers, across }: Chart): Scale => {
  const points = layers
    .flatMap(({ series }) => series)
    .flatMap((one) => one.values.flatMap((value, index) => (isFigure(value) ? placeAcross(one, index) : [])))
  return scaleFor(points, across, 8, false)
}
