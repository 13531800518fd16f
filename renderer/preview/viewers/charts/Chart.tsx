/*
 * Draws a chart as SVG, or as a table if it has no layers or one without a kind. One box goes
 * through the steps and shrinks: the title takes its lines from the top, the legend cuts off its
 * side, and the pie or plot gets what is left. The legend is therefore placed before the others,
 * though it comes last in the drawing.
 */
import type { Chart, ChartSeries } from './readChart'
import { ChartTable } from './ChartTable'
import { Pie } from './Pie'
import { Plot } from './Plot'
import { type Box, INK, TEXT, USUAL_SIZES, widthOfText } from './shapes'

interface ChartViewProps {
  chart: Chart
  /** In pixels. */
  width: number
  height: number
  /** What lies behind it shows. */
  isClear?: boolean
}

/** Draws a chart of an office file as it would look there; kinds that it doesn't know show their figures. */
export function ChartView({ chart, width, height, isClear }: ChartViewProps) {
  const { title, layers, sizes = USUAL_SIZES } = chart
  if (layers.length === 0 || layers.some(({ kind }) => !kind)) return <ChartTable chart={chart} />
  const lines = title ? title.split('\n') : []
  // A title of two lines at size 14 puts the top at 10 + 2 * 21 = 52; without a title it is 10.
  const box: Box = { left: 12, top: 10 + lines.length * (sizes.title + 7), right: width - 14, bottom: height - 8 }
  // One round layer decides for the whole chart: the others are then left out.
  const round = layers.find(({ kind }) => kind === 'pie' || kind === 'doughnut')
  // A pie names its categories, with the colours of its first series: that of the point, else that
  // of the series. Other charts name the series of their layers.
  const entries = round
    ? chart.categories.map((name, index) => ({
        name,
        color: round.series[0]?.pointColors[index] ?? round.series[0]?.color ?? INK,
      }))
    : layers.flatMap(({ series }) => series.map(({ name, color }) => ({ name, color })))
  const legend = chart.legend && placeLegend(entries, chart.legend, box, sizes.legend)
  return (
    <svg
      role="img"
      aria-label={title || '图表'}
      width={width}
      height={height}
      viewBox={`0 0 ${width} ${height}`}
      style={TEXT}
    >
      {!isClear && <rect width={width} height={height} fill="#fff" />}
      {lines.map((line, index) => (
        <text
          key={index}
          x={width / 2}
          y={sizes.title + 9 + index * (sizes.title + 5)}
          textAnchor="middle"
          fontSize={sizes.title}
          fontWeight={600}
        >
          {line}
        </text>
      ))}
      {round ? (
        <g fontSize={sizes.labels}>
          <Pie layer={round} categories={chart.categories} box={box} />
        </g>
      ) : (
        <Plot chart={chart} sizes={sizes} box={box} />
      )}
      {legend}
    </svg>
  )
}

type Entry = Pick<ChartSeries, 'name' | 'color'>
const GAP = 14

/** Takes its room from the box. */
function placeLegend(entries: Entry[], side: NonNullable<Chart['legend']>, box: Box, size: number) {
  const [mark, line] = [size + 4, size + 8]
  // At size 10, a name 30 pixels wide takes 14 + 30 + 14 = 58, so widths can be summed up without
  // further gaps.
  const widths = entries.map(({ name }) => mark + widthOfText(name, size) + GAP)
  const places: [x: number, y: number][] = []
  if (side === 'left' || side === 'right') {
    // At most 35% of the box. Without entries, the 0 keeps `Math.max` from giving -Infinity.
    const width = Math.min((box.right - box.left) * 0.35, Math.max(0, ...widths))
    const left = side === 'right' ? box.right - width + GAP / 2 : box.left
    const top = Math.max(box.top, (box.top + box.bottom - entries.length * line) / 2)
    entries.forEach((_, index) => places.push([left, top + index * line]))
    if (side === 'right') box.right -= width
    else box.left += width
  } else {
    const rows: number[][] = [[]]
    let used = 0
    widths.forEach((width, index) => {
      // With room for 200, widths of 90, 80 and 60 give two rows, as 170 + 60 is too much. An
      // entry wider than the box still gets a row, because an empty row takes anything.
      if (used > 0 && used + width > box.right - box.left) {
        rows.push([])
        used = 0
      }
      rows.at(-1)!.push(index)
      used += width
    })
    const height = rows.length * line
    const top = side === 'top' ? box.top : box.bottom - height + 4
    rows.forEach((row, number) => {
      let x = (box.left + box.right - row.reduce((sum, index) => sum + widths[index]!, 0)) / 2
      for (const index of row) {
        places[index] = [x, top + number * line]
        x += widths[index]!
      }
    })
    if (side === 'top') box.top += height
    else box.bottom -= height
  }
  // The box has shrunk by now. A legend at the bottom starts 4 below its new edge, so rows 0 to 7
  // stay within the limit and a ninth isn't drawn.
  const limit = box.bottom + line * 8
  return entries.map(({ name, color }, index) => {
    const [x = 0, y = 0] = places[index] ?? []
    return (
      y < limit && (
        <g key={index} transform={`translate(${x} ${y})`}>
          <rect y={size * 0.4} width={size * 0.8} height={size * 0.8} rx={2} fill={color} />
          <text x={mark} y={size * 1.15} fontSize={size}>
            {name}
          </text>
        </g>
      )
    )
  })
}
