/*
 * Lays out a chart with axes and draws it as SVG. Scales are made from the layers first, then the
 * room their labels need is taken from the box, and what is left becomes the functions that turn
 * figures and category indexes into pixels. Grid lines, layers and labels share these functions,
 * which keeps them in line with one another. Nothing is drawn where less than 20 pixels remain
 * either way.
 */
import { Layer } from './Layer'
import type { Chart, ChartSizes } from './readChart'
import { labelsOf, type Scale, scaleAcross, scaleOfLayers } from './scale'
import { type Box, LINE, type Place, widthOfText } from './shapes'

/**
 * Figures outside the scale are held at its edge. "from" may be greater than "to", as for standing
 * charts, where pixels count downward: on a scale of 0 to 80 from pixel 300 to 100, 20 stands at
 * 250 and 95 at 100. The scale must not be empty, or the factor would be infinite; scaleFor keeps
 * "most" above "least".
 */
const placeOn = ({ least, most }: Scale, from: number, to: number): Place => {
  const factor = (to - from) / (most - least)
  return (value) => from + (Math.min(most, Math.max(least, value)) - least) * factor
}

/** Charts with axes. In those with lying bars the two change places. */
export function Plot({ chart, sizes, box }: { chart: Chart; sizes: ChartSizes; box: Box }) {
  const size = sizes.axes
  const { layers, categories } = chart
  // A single layer of another kind makes the whole chart stand upright.
  const isLying = layers.every(({ kind }) => kind === 'bar')
  const isScatter = layers.some(({ kind }) => kind === 'scatter')
  const first = layers.filter(({ isSecond }) => !isSecond)
  // Where all layers belong to the second axis they are read on the main scale instead, so that
  // there is always one at the left or below.
  const second = first.length > 0 ? layers.filter(({ isSecond }) => isSecond) : []
  const scale = scaleOfLayers(first.length > 0 ? first : layers, chart.up)
  const isPercent = layers.some(({ stacking }) => stacking === 'percent')
  // Hidden axes give no labels, and so take no room when the box is divided.
  const figureLabels = chart.up?.isHidden ? [] : labelsOf(scale, chart.up, isPercent)
  const secondScale = second.length > 0 ? scaleOfLayers(second, chart.second) : undefined
  const secondLabels = secondScale && !chart.second?.isHidden ? labelsOf(secondScale, chart.second) : []
  const acrossScale = isScatter ? scaleAcross(chart) : undefined
  const names = chart.across?.isHidden ? [] : acrossScale ? labelsOf(acrossScale, chart.across) : categories

  const widest = (texts: string[]): number => Math.max(0, ...texts.map((text) => widthOfText(text, size)))
  const [left, below] = isLying ? [names, figureLabels] : [figureLabels, names]
  const [leftTitle, belowTitle] = isLying ? [chart.across, chart.up] : [chart.up, chart.across]
  // Labels at the left get at most 35% of the breadth, so that long names leave room for the
  // figures.
  const inner: Box = {
    left: box.left + Math.min(widest(left), (box.right - box.left) * 0.35) + 8 + (leftTitle?.title ? size + 8 : 0),
    right: box.right - widest(secondLabels) - (secondScale ? 8 : 0),
    top: box.top + 6,
    bottom: box.bottom - (below.length > 0 ? size + 10 : 4) - (belowTitle?.title ? size + 8 : 0),
  }
  if (inner.right - inner.left < 20 || inner.bottom - inner.top < 20) return null

  const upward = (one: Scale): Place =>
    isLying ? placeOn(one, inner.left, inner.right) : placeOn(one, inner.bottom, inner.top)
  const place = upward(scale)
  // Lying bars are counted from the bottom up, which makes "slot" negative; layers are therefore
  // given its absolute value.
  const [start, end] = isLying ? [inner.bottom, inner.top] : [inner.left, inner.right]
  const length = Math.max(1, categories.length)
  const isTurned = chart.across?.isReversed ?? false
  const hasBars = layers.some(({ kind }) => kind === 'bar' || kind === 'column')
  // areas and lines alone reach from edge to edge only when all of them are areas
  const isWhole = !hasBars && layers.every(({ kind }) => kind === 'area') && length > 1
  // Five categories on 400 pixels: areas alone have slots of 100 and points from 0 to 400, both
  // edges included. Otherwise slots are 80 and points stand in their middles, at 40, 120 and so
  // on.
  const slot = (end - start) / (isWhole ? length - 1 : length)
  const along: Place = acrossScale
    ? placeOn(acrossScale, inner.left, inner.right)
    : (index) => start + slot * ((isTurned ? length - 1 - index : index) + (isWhole ? 0 : 0.5))
  const acrossPlaces = acrossScale ? acrossScale.ticks.map(along) : names.map((_, index) => along(index))

  return (
    <g fontSize={size}>
      {(chart.up?.hasLines ?? true) &&
        scale.ticks.map((tick) =>
          isLying ? (
            <path key={tick} d={`M${place(tick)} ${inner.top}V${inner.bottom}`} stroke={LINE} />
          ) : (
            <path key={tick} d={`M${inner.left} ${place(tick)}H${inner.right}`} stroke={LINE} />
          ),
        )}
      {layers.map((layer, index) => (
        <Layer
          key={index}
          layer={layer}
          along={along}
          up={layer.isSecond && secondScale ? upward(secondScale) : place}
          slot={Math.abs(slot)}
          isLying={isLying}
          size={sizes.labels}
        />
      ))}
      <path
        d={isLying ? `M${place(0)} ${inner.top}V${inner.bottom}` : `M${inner.left} ${place(0)}H${inner.right}`}
        stroke="#a6a6a6"
      />
      <Below
        texts={below}
        places={isLying ? scale.ticks.map(place) : acrossPlaces}
        y={inner.bottom + size + 4}
        box={inner}
        size={size}
      />
      <Beside texts={left} places={isLying ? acrossPlaces : scale.ticks.map(place)} x={inner.left - 6} size={size} />
      <Beside
        texts={secondLabels}
        places={secondScale?.ticks.map(upward(secondScale)) ?? []}
        x={inner.right + 6}
        size={size}
        isStart
      />
      {belowTitle?.title && (
        <text x={(inner.left + inner.right) / 2} y={box.bottom - 4} textAnchor="middle">
          {belowTitle.title}
        </text>
      )}
      {leftTitle?.title && (
        <text
          textAnchor="middle"
          transform={`translate(${box.left + size - 2} ${(inner.top + inner.bottom) / 2}) rotate(-90)`}
        >
          {leftTitle.title}
        </text>
      )}
    </g>
  )
}

interface LabelsProps {
  texts: string[]
  places: number[]
  size: number
}

/** As many as there is room for. */
function Below({ texts, places, size, y, box }: LabelsProps & { y: number; box: Box }) {
  const room = (box.right - box.left) / Math.max(1, texts.length)
  const longest = Math.max(0, ...texts.map((text) => widthOfText(text, size)))
  // One long name counts as ten letter heights at most, lest it thin out all the others. With 10
  // pixels for each text, a longest of 40 and a size of 12, the step is 48 / 10 rounded up: every
  // fifth text is written, and cut to 46 pixels.
  const step = Math.max(1, Math.ceil((Math.min(longest, size * 10) + 8) / Math.max(room, 1)))
  return texts.map(
    (text, index) =>
      index % step === 0 && (
        <text key={index} x={places[index]} y={y} textAnchor="middle">
          {cut(text, room * step - 4, size)}
        </text>
      ),
  )
}

function Beside({ texts, places, size, x, isStart }: LabelsProps & { x: number; isStart?: boolean }) {
  // The distance of the first two places stands for all. A single text is measured against 1000
  // instead. Texts 5 pixels apart at size 12 give a step of 3.
  const room = Math.abs((places[1] ?? 1000) - (places[0] ?? 0))
  const step = Math.max(1, Math.ceil((size + 2) / Math.max(room, 0.1)))
  return texts.map(
    (text, index) =>
      index % step === 0 && (
        <text key={index} x={x} y={places[index]} dy={size / 3} textAnchor={isStart ? 'start' : 'end'}>
          {isStart ? text : cut(text, x - 4, size)}
        </text>
      ),
  )
}

function cut(text: string, room: number, size: number): string {
  if (widthOfText(text, size) <= room) return text
  let short = text
  // Ends at an empty text too, since with very little room not even the ellipsis fits; then
  // nothing is written.
  while (short && widthOfText(`${short}…`, size) > room) short = short.slice(0, -1)
  return short && `${short}…`
}
