/*
 * Finds the charts embedded among the records of a sheet and turns each into the same Chart form
 * that the other chart code uses. readOldCharts cuts out the records between a chart's begin and
 * end, and readChart goes through them once, in file order, since a record often belongs to the
 * one before it. The figures are not taken from the chart's own records: cellsAt fetches them from
 * the cells to which its links refer. The order of the charts is that of the records.
 */
import {
  type Chart,
  type ChartAxis,
  type ChartData,
  type ChartKind,
  type ChartLayer,
  figuresOf,
  namesOf,
} from '../../charts/readChart'
import { type OldRecord, readShortText, RECORD } from './records'

const SERIES = 0x1003
const TEXT = 0x100d
const LEGEND = 0x1015
const LINK = 0x1051
const TITLE_OF = 0x1027
const CHART = 0x20
const KINDS: Record<number, ChartKind | 'other'> = {
  0x1017: 'column',
  0x1018: 'line',
  0x1019: 'pie',
  0x101a: 'area',
  0x101b: 'scatter',
  0x103e: 'other',
  0x103f: 'other',
}
/** What a link leads to. */
const [NAME, VALUES, CATEGORIES] = [0, 1, 2]

/** @param cellsAt answers what stands in cells, given by the bytes of a reference */
export function readOldCharts(
  records: readonly OldRecord[],
  accents: readonly string[],
  cellsAt: (reference: DataView) => ChartData,
  isFrom1904: boolean,
): Chart[] {
  const charts: Chart[] = []
  // Starts at the second record, so the begin record that opens the list itself is never taken for
  // an embedded chart.
  for (let index = 1; index < records.length; index++) {
    const { id, data } = records[index]!
    if (id !== RECORD.begin || data.getUint16(2, true) !== CHART) continue
    const end = records.findIndex((one, at) => at > index && one.id === RECORD.end)
    // The slice leaves out both the begin and the end record.
    charts.push(readChart(records.slice(index + 1, end), accents, cellsAt, isFrom1904))
  }
  return charts
}

/**
 * Shared defaults: both axes of each chart are copies of this, with only the title replaced.
 */
const axis: ChartAxis = { title: '', format: 'General', isHidden: false, hasLines: true, isReversed: false }

function readChart(
  records: readonly OldRecord[],
  accents: readonly string[],
  cellsAt: (reference: DataView) => ChartData,
  isFrom1904: boolean,
): Chart {
  const series: { name: string; values: ChartData; categories: ChartData }[] = []
  // Keyed by the number of the part that a text names: 1 is the whole chart, 2 the upright axis, 3
  // the one across.
  const titles: Record<number, string> = {}
  let layer: Pick<ChartLayer, 'kind' | 'stacking'> = { kind: 'column' }
  let text = ''
  for (const { id, data } of records) {
    // A link does not say whose it is: it belongs to the series begun last, and is passed over
    // when none has begun.
    const current = series.at(-1)
    if (id === SERIES) series.push({ name: '', values: { points: [] }, categories: { points: [] } })
    else if (id === LINK && current && data.getUint8(1) === 2) {
      // The reference starts after eight bytes of the link's own settings, so the offsets that
      // cellsAt reads count from there.
      const cells = cellsAt(new DataView(data.buffer, data.byteOffset + 8, data.byteLength - 8))
      const use = data.getUint8(0)
      if (use === NAME && !current.name) current.name = cells.points.join(' ')
      // links of other parts come later, and have no cells
      if (use === VALUES && current.values.points.length === 0) current.values = cells
      if (use === CATEGORIES && current.categories.points.length === 0) current.categories = cells
    } else if (id === TEXT) text = readShortText(data, 2)
    else if (id === TITLE_OF) {
      // The text comes before the record that says what it names. The first text for a part wins,
      // and clearing it keeps the next part from taking the same title.
      titles[data.getUint16(0, true)] ??= text
      text = ''
    } else if (id in KINDS) layer = readKind(id, data)
  }
  const shown = series.filter(({ values }) => values.points.length > 0)
  const isScatter = layer.kind === 'scatter'
  const isPie = layer.kind === 'pie' || layer.kind === 'doughnut'
  // The 0 keeps an empty chart from getting a length of -Infinity.
  const longest = Math.max(0, ...shown.map(({ values }) => values.points.length))
  // One series names the categories for all. Places beyond its names get their number: three names
  // and five values end in "4" and "5".
  const named = shown.find(({ categories }) => categories.points.length > 0)
  const names = named ? namesOf(named.categories, isFrom1904) : []
  const [, , down = '', across = ''] = [0, 1, 2, 3].map((one) => titles[one])
  return {
    title: titles[1] ?? '',
    categories: Array.from({ length: longest }, (_, index) => names[index] ?? String(index + 1)),
    layers: [
      {
        ...layer,
        isSecond: false,
        series: shown.map(({ name, values, categories }, index) => ({
          name: name || `系列${index + 1}`,
          values: figuresOf(values),
          across: isScatter ? figuresOf(categories) : undefined,
          color: accents[index % accents.length]!,
          pointColors: isPie
            ? Object.fromEntries(values.points.map((_, at) => [at, accents[at % accents.length]!]))
            : {},
          hasLine: !isScatter,
          hasDots: isScatter,
          isSmooth: false,
          format: values.format ?? 'General',
        })),
      },
    ],
    legend: records.some(({ id }) => id === LEGEND) ? 'right' : undefined,
    across: { ...axis, title: across },
    up: { ...axis, title: down },
  }
}

function readKind(id: number, data: DataView): Pick<ChartLayer, 'kind' | 'stacking'> {
  const kind = KINDS[id]
  if (kind === 'other') return { kind: undefined }
  if (kind === 'pie') return { kind: data.getUint16(2, true) > 0 ? 'doughnut' : 'pie' }
  if (kind === 'scatter') return { kind }
  const isBar = kind === 'column'
  // Columns keep their flags at byte 4, with lying bars in bit 0 and stacking one bit higher than
  // in lines and areas; the shift brings both to the same place. For 7, bit 0 gives "bar" and 7 >>
  // 1 = 3 has both stacking bits, where "percent" is asked first and wins.
  const flags = data.getUint16(isBar ? 4 : 0, true) >> (isBar ? 1 : 0)
  const isLying = isBar && (data.getUint16(4, true) & 1) === 1
  return { kind: isLying ? 'bar' : kind, stacking: flags & 2 ? 'percent' : flags & 1 ? 'sum' : undefined }
}
