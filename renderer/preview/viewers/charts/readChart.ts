/** Reads the charts of all office files: they are written in the same way. */
import { ACCENTS, readColor, type Theme } from '../office/colors'
import { DAYS_BEFORE_1904, formatNumber, writesDays } from '../office/formatNumber'
import { childrenOf, descend, findAll, isOn, valueOf, type XmlNode } from '../office/xml'

/**
 * Bars that lie are "bar", those that stand "column"; Plot swaps its axes for the former.
 */
export type ChartKind = 'column' | 'bar' | 'line' | 'area' | 'pie' | 'doughnut' | 'scatter'
export type Figure = number | undefined

export interface ChartSeries {
  name: string
  /**
   * The index is that of the category. Gaps stay as undefined, so that later figures keep their
   * places.
   */
  values: Figure[]
  /** Of points that have two figures. */
  across?: Figure[]
  color: string
  /** Of single points that differ. */
  pointColors: Record<number, string>
  hasLine: boolean
  hasDots: boolean
  isSmooth: boolean
  labels?: 'value' | 'percent' | 'name'
  format: string
}

export interface ChartLayer {
  /** Undefined: a kind that isn't drawn, whose figures are shown. */
  kind?: ChartKind
  /**
   * Undefined: every series begins at zero. With "percent" the figures are divided by the sum at
   * their index, so that scales run in fractions of 1.
   */
  stacking?: 'sum' | 'percent'
  /** Its figures are read at the right. */
  isSecond: boolean
  series: ChartSeries[]
}

export interface ChartAxis {
  title: string
  format: string
  /**
   * Limits are set only where the file gives them; otherwise the scale finds round ones around the
   * figures.
   */
  least?: number
  most?: number
  /**
   * Concerns labels alone: grid lines follow "hasLines" even where this is true.
   */
  isHidden: boolean
  hasLines: boolean
  isReversed: boolean
}

/** Of letters, in pixels. */
export interface ChartSizes {
  title: number
  axes: number
  legend: number
  labels: number
}

export interface Chart {
  title: string
  /** Undefined: the usual ones. */
  sizes?: ChartSizes
  categories: string[]
  layers: ChartLayer[]
  legend?: 'top' | 'bottom' | 'left' | 'right'
  across?: ChartAxis
  up?: ChartAxis
  second?: ChartAxis
}

export interface ChartData {
  points: (string | undefined)[]
  /** Of numbers; "@": texts, though some may look like numbers. */
  format?: string
}

/** Answers what stands in the cells of a workbook. Programs often copy it into a chart without its format, or not at all. */
export type ReadCells = (formula: string) => ChartData

/**
 * Bar charts are missing here because their kind depends on a direction as well; kindOf looks at
 * that first. Names found in neither place give undefined, and their figures are shown instead.
 */
const KINDS: Record<string, ChartKind> = {
  lineChart: 'line',
  line3DChart: 'line',
  areaChart: 'area',
  area3DChart: 'area',
  pieChart: 'pie',
  pie3DChart: 'pie',
  ofPieChart: 'pie',
  doughnutChart: 'doughnut',
  scatterChart: 'scatter',
  bubbleChart: 'scatter',
}
const LEGENDS = { t: 'top', b: 'bottom', l: 'left', r: 'right', tr: 'right' } as const

/** In points, as the nearest of these elements gives it. */
function sizeIn(...holders: (XmlNode | undefined)[]): number | undefined {
  // The first holder with a usable size wins. A missing size becomes NaN, which the empty list
  // drops, so the search goes on.
  for (const holder of holders) {
    const [given] = findAll(holder, 'defRPr', 'rPr').flatMap(({ attributes }) => Number(attributes.sz) || [])
    if (given) return given / 100
  }
  return undefined
}

function readSizes(part: XmlNode, layers: XmlNode[], axes: XmlNode[]): ChartSizes {
  const chart = descend(part, 'chart')
  // Sizes not given elsewhere fall back to that of the whole chart, or to 10 points.
  const usual = sizeIn(descend(part, 'txPr')) ?? 10
  const labels = layers
    .flatMap((layer) => [layer, ...childrenOf(layer, 'ser')])
    .map((one) => descend(one, 'dLbls', 'txPr'))
  // Undefined takes the usual size by way of the default: 10 points are 13.3 pixels, and a title
  // without its own size gets 12 points, or 16 pixels.
  const pixels = (points = usual): number => (points * 4) / 3
  return {
    title: pixels(sizeIn(descend(chart, 'title')) ?? usual * 1.2),
    axes: pixels(sizeIn(...axes.map((axis) => descend(axis, 'txPr')))),
    legend: pixels(sizeIn(descend(chart, 'legend', 'txPr'))),
    labels: pixels(sizeIn(...labels)),
  }
}

const textOf = (node: XmlNode | undefined): string =>
  findAll(node, 'p')
    .map((paragraph) =>
      findAll(paragraph, 't')
        .map(({ text }) => text)
        .join(''),
    )
    .join('\n')

function kindOf(layer: XmlNode): ChartKind | undefined {
  if (/^bar(3D)?Chart$/.test(layer.name)) return valueOf(layer, 'barDir') === 'bar' ? 'bar' : 'column'
  return KINDS[layer.name]
}

/** More points than that don't fit on any screen. */
const MOST_POINTS = 5000

export const figuresOf = (data?: ChartData): Figure[] =>
  data?.points.map((point) => (point === undefined || Number.isNaN(Number(point)) ? undefined : Number(point))) ?? []

/** Days and the like are written as in the cells. */
export const namesOf = ({ points, format = 'General' }: ChartData, isFrom1904: boolean): string[] =>
  points.map((point = '') => {
    // Texts and empty points are made NaN on purpose, so that the next line hands them back
    // untouched, as "007" or "".
    const figure = format === '@' || !point ? Number.NaN : Number(point)
    if (Number.isNaN(figure)) return point
    // Only formats that write days are shifted; a plain number in such a workbook must stay as it
    // is.
    return formatNumber(format, isFrom1904 && writesDays(format) ? figure + DAYS_BEFORE_1904 : figure)
  })

export function readChart(part: XmlNode, theme: Theme, readCells: ReadCells = () => ({ points: [] })): Chart {
  const chart = descend(part, 'chart')
  const data = descend(part, 'chartData')
  // Newer charts have no plot area of the kind read below, so they must leave here.
  if (data) return readNewerChart(data, chart)
  const plot = descend(chart, 'plotArea')

  // Points come from the cache where there is one, otherwise from the cells. With the format it is
  // the other way round: that of the cells goes before that of the cache, unless it marks them as
  // text. A cache of strings is always text.
  const readData = (holder?: XmlNode): ChartData | undefined => {
    const [source] = holder?.children ?? []
    if (!source) return undefined
    // A source that is no reference holds its points itself and serves as its own cache.
    const [cache] = source.name.endsWith('Ref')
      ? childrenOf(source, 'numCache', 'strCache', 'multiLvlStrCache')
      : [source]
    // Asked even where a cache exists, since the format may be known to the cells only.
    const cells = readCells(descend(source, 'f')?.text ?? '')
    if (!cache) return { ...cells, points: cells.points.slice(0, MOST_POINTS) }
    const isText = /^(multiLvlS|s)tr/.test(cache.name)
    // the first cell may hold words
    const ofCells = cells.format === '@' ? undefined : cells.format
    const format = isText ? '@' : (ofCells ?? descend(cache, 'formatCode')?.text)
    // Of names in several levels the first is read; a cache without levels stands for its own.
    const [level = cache] = childrenOf(cache, 'lvl')
    const points: (string | undefined)[] = []
    for (const point of childrenOf(level, 'pt')) {
      const index = Number(point.attributes.idx)
      // Points are placed by their index, as gaps are simply left out of the file. A missing index
      // is NaN and fails both comparisons. The limit keeps a huge index from making a huge list.
      if (index >= 0 && index < MOST_POINTS) points[index] = descend(point, 'v')?.text
    }
    // A count of 4 with points at 0 and 2 gives four entries, the second and last undefined.
    // Without a count the list ends at its last point.
    const count = Math.min(MOST_POINTS, Number(valueOf(cache, 'ptCount')) || points.length)
    return { points: Array.from({ length: count }, (_, index) => points[index]), format }
  }
  const isFrom1904 = isOn(descend(part, 'date1904'))

  const accent = (index: number): string => {
    // When the accents run out they begin again, mixed with black in the second round, white in
    // the third, then black again, so that neighbouring rounds differ.
    const round = Math.floor(index / ACCENTS.length)
    const color = theme[ACCENTS[index % ACCENTS.length]!]!
    return round === 0 ? color : `color-mix(in srgb, ${color}, ${round % 2 ? 'black 35%' : 'white 40%'})`
  }
  const fillOf = (shape: XmlNode | undefined): string | undefined =>
    readColor(descend(shape, 'solidFill') ?? descend(shape, 'gradFill', 'gsLst', 'gs'), theme)
  const colorOf = (node: XmlNode, kind?: ChartKind): string | undefined => {
    const shape = descend(node, 'spPr')
    const line = fillOf(descend(shape, 'ln'))
    const marker = fillOf(descend(node, 'marker', 'spPr'))
    // Lines and scatters show their stroke, so it goes before the fill; for filled shapes the
    // stroke is the last resort.
    return kind === 'line' || kind === 'scatter' ? (line ?? marker ?? fillOf(shape)) : (fillOf(shape) ?? line)
  }

  const axes = childrenOf(plot, 'catAx', 'valAx', 'dateAx', 'serAx')
  const axisById = (id?: string): XmlNode | undefined => axes.find((axis) => valueOf(axis, 'axId') === id)
  // Filled as a side effect while the series are read below, so it is complete only after all
  // layers. The longest list of names wins, and the first among equals.
  let categories: string[] = []
  // Runs on through all layers, so that series without a name get different numbers.
  let count = 0

  const layerNodes = (plot?.children ?? []).filter(({ name }) => name.endsWith('Chart'))
  const layers = layerNodes.map((layer): ChartLayer => {
    const kind = kindOf(layer)
    const grouping = valueOf(layer, 'grouping')
    const variesColors = isOn(descend(layer, 'varyColors'))
    const isRound = kind === 'pie' || kind === 'doughnut'
    const scatterStyle = valueOf(layer, 'scatterStyle') ?? ''
    const series = childrenOf(layer, 'ser').map((one): ChartSeries => {
      const values = readData(descend(one, 'val') ?? descend(one, 'yVal'))
      const names = readData(descend(one, 'cat'))
      const index = Number(valueOf(one, 'idx')) || 0
      if (names && names.points.length > categories.length) categories = namesOf(names, isFrom1904)
      count++
      const labels = descend(one, 'dLbls') ?? descend(layer, 'dLbls')
      // Labels of a series replace those of its layer altogether, and a deleted set shows nothing
      // whatever else it says.
      const shows = (what: string): boolean => isOn(descend(labels, what)) && !isOn(descend(labels, 'delete'))
      const points = childrenOf(one, 'dPt').map((point) => [Number(valueOf(point, 'idx')), colorOf(point, kind)])
      // Slices get accents by their index. Colors given to single points come later in the merged
      // list and so replace these.
      const byPoint = isRound && variesColors ? (values?.points.map((_, at) => [at, accent(at)]) ?? []) : []
      return {
        name: readData(descend(one, 'tx'))?.points.join(' ') || descend(one, 'tx', 'v')?.text || `系列${count}`,
        values: figuresOf(values),
        across: kind === 'scatter' ? figuresOf(readData(descend(one, 'xVal'))) : undefined,
        color: colorOf(one, kind) ?? accent(index),
        pointColors: Object.fromEntries([...byPoint, ...points.filter(([, color]) => color)]) as Record<number, string>,
        hasLine:
          !descend(one, 'spPr', 'ln', 'noFill') &&
          !/^(marker|none)$/.test(scatterStyle) &&
          layer.name !== 'bubbleChart',
        hasDots: kind === 'scatter' ? valueOf(one, 'marker', 'symbol') !== 'none' : hasMarker(one, layer),
        isSmooth: isOn(descend(one, 'smooth')) || (scatterStyle.startsWith('smooth') && !descend(one, 'smooth')),
        labels: shows('showPercent')
          ? 'percent'
          : shows('showVal')
            ? 'value'
            : shows('showCatName')
              ? 'name'
              : undefined,
        format: descend(labels, 'numFmt')?.attributes.formatCode ?? values?.format ?? 'General',
      }
    })
    const ids = childrenOf(layer, 'axId').map(({ attributes }) => attributes.val)
    // A layer is second when it hangs on a value axis other than the main one. firstUp can be
    // called before its declaration, but needs "axes" to be read already.
    const isSecond = ids.map(axisById).some((axis) => axis?.name === 'valAx' && axis !== firstUp())
    return {
      kind,
      stacking: grouping === 'percentStacked' ? 'percent' : grouping === 'stacked' ? 'sum' : undefined,
      isSecond: kind !== 'scatter' && isSecond,
      series,
    }
  })

  /** The axis on which the figures of most layers are read. */
  function firstUp(): XmlNode | undefined {
    const values = axes.filter(({ name }) => name === 'valAx')
    const isScatter = !axes.some(({ name }) => name === 'catAx' || name === 'dateAx')
    // Without an axis of categories or dates both are value axes, and the one at the left or right
    // is the upright one. If no position tells, the second is taken. Otherwise the first value
    // axis is the main one.
    return isScatter ? (values.find((axis) => /^[lr]$/.test(valueOf(axis, 'axPos') ?? '')) ?? values[1]) : values[0]
  }
  const up = firstUp()
  // Chosen after "up", because in a scatter chart this is a value axis as well. "second" must then
  // leave out both.
  const across = axes.find((axis) => axis !== up && axis.name !== 'serAx')
  const second = axes.find((axis) => axis !== up && axis !== across && axis.name === 'valAx')

  const legend = descend(chart, 'legend')
  // A legend without a place stands at the right; one with an unknown place gives undefined, like
  // no legend at all.
  const legendPlace = (valueOf(legend, 'legendPos') ?? 'r') as keyof typeof LEGENDS
  const given =
    textOf(descend(chart, 'title', 'tx', 'rich')) || readData(descend(chart, 'title', 'tx'))?.points.join('')
  const all = layers.flatMap(({ series }) => series)
  // A title without words, or a lone series whose automatic title wasn't removed, takes the name
  // of that series. With several series there is no name to take, and the title stays empty.
  const isTitled = descend(chart, 'title') || (all.length === 1 && !isOn(descend(chart, 'autoTitleDeleted')))
  // The figures decide how many categories there are: three names for five figures are followed by
  // "4" and "5", and names beyond the last figure are dropped.
  const longest = Math.max(0, ...all.map(({ values }) => values.length))
  return {
    title: given || (isTitled && all.length === 1 ? all[0]!.name : ''),
    sizes: readSizes(part, layerNodes, axes),
    categories: Array.from({ length: longest }, (_, index) => categories[index] ?? String(index + 1)),
    layers,
    legend: legend && LEGENDS[legendPlace],
    across: across && readAxis(across),
    up: up && readAxis(up),
    second: second && readAxis(second),
  }
}

/** Waterfalls, funnels and the like are written in another way. They aren't drawn; their figures are read. */
function readNewerChart(data: XmlNode, chart: XmlNode | undefined): Chart {
  const pointsOf = (part: XmlNode, kind: string): string[] =>
    childrenOf(descend(part, kind, 'lvl'), 'pt').map(({ text }) => text)
  const parts = childrenOf(data, 'data')
  // Names stand in the chart and figures in the data, and are matched by their order.
  const names = findAll(chart, 'series').map((one) => descend(one, 'tx', 'txData', 'v')?.text)
  const series = parts.map((part, index) => ({
    name: names[index] ?? `系列${index + 1}`,
    values: pointsOf(part, 'numDim').map(Number),
    color: '',
    pointColors: {},
    hasLine: false,
    hasDots: false,
    isSmooth: false,
    format: 'General',
  }))
  // All series share the names of the first one.
  const categories = parts[0] ? pointsOf(parts[0], 'strDim') : []
  const longest = Math.max(0, ...series.map(({ values }) => values.length))
  return {
    title: textOf(descend(chart, 'title')),
    categories: Array.from({ length: longest }, (_, index) => categories[index] ?? String(index + 1)),
    layers: [{ isSecond: false, series }],
  }
}

const hasMarker = (series: XmlNode, layer: XmlNode): boolean => {
  const symbol = valueOf(series, 'marker', 'symbol')
  // A symbol given by the series decides; without one the setting of the whole layer counts.
  return symbol === undefined ? isOn(descend(layer, 'marker')) : symbol !== 'none'
}

/**
 * Undefined must stay so: as NaN it would pass for a given limit in scaleFor, where "??" replaces
 * undefined but not NaN.
 */
const numberOf = (text?: string): number | undefined => (text === undefined ? undefined : Number(text))

const readAxis = (axis: XmlNode): ChartAxis => ({
  title: textOf(descend(axis, 'title')),
  format: descend(axis, 'numFmt')?.attributes.formatCode ?? 'General',
  least: numberOf(valueOf(axis, 'scaling', 'min')),
  most: numberOf(valueOf(axis, 'scaling', 'max')),
  isHidden: isOn(descend(axis, 'delete')) || valueOf(axis, 'tickLblPos') === 'none',
  hasLines: descend(axis, 'majorGridlines') !== undefined,
  isReversed: valueOf(axis, 'scaling', 'orientation') === 'maxMin',
})
