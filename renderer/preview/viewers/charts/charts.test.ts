/*
 * Checks what readChart makes of small charts written as XML here, and the scales that follow from
 * them. Most tests read the caches inside the chart; two pass a function in place of the
 * workbook's cells, to show what is taken from there. The stacked chart below serves two tests,
 * one of which adds letter sizes to it.
 */
import { expect, test } from 'vitest'
import { readTheme } from '../office/colors'
import { readXml } from '../office/xml'
import { readChart } from './readChart'
import { scaleAcross, scaleOfLayers } from './scale'

/**
 * The cache holds the figures in order, with their index and count. The formula is the same for
 * all series, so cells can't be told apart by it.
 */
const figures = (...values: number[]): string =>
  `<c:numRef><c:f>A!$B$1</c:f><c:numCache><c:ptCount val="${values.length}"/>${values.map((value, index) => `<c:pt idx="${index}"><c:v>${value}</c:v></c:pt>`).join('')}</c:numCache></c:numRef>`

/**
 * Columns and a line share the axis of categories but have a value axis each. The names have a
 * formula and no cache, so they can come from cells only.
 */
const chart = `<c:chartSpace><c:chart><c:plotArea>
  <c:barChart><c:barDir val="col"/><c:grouping val="stacked"/>
    <c:ser><c:idx val="0"/><c:tx><c:v>海城 &amp; 南山</c:v></c:tx><c:cat><c:strRef><c:f>A!$A$1:$A$3</c:f></c:strRef></c:cat><c:val>${figures(30, -10, 20)}</c:val></c:ser>
    <c:ser><c:idx val="1"/><c:spPr><a:solidFill><a:srgbClr val="FF0000"/></a:solidFill></c:spPr><c:val>${figures(45, 5, 20)}</c:val></c:ser>
    <c:axId val="1"/><c:axId val="2"/></c:barChart>
  <c:lineChart><c:ser><c:idx val="2"/><c:val>${figures(0.1, 0.2, 0.3)}</c:val></c:ser><c:axId val="1"/><c:axId val="3"/></c:lineChart>
  <c:catAx><c:axId val="1"/></c:catAx><c:valAx><c:axId val="2"/></c:valAx><c:valAx><c:axId val="3"/></c:valAx>
</c:plotArea></c:chart></c:chartSpace>`

// The stacks reach 30 + 45 = 75 at most and -10 at least. A sixth of these 85 is about 14, rounded
// up to steps of 20, which gives -20 to 80. The line layer is left out, as it has its own scale.
test('a chart is read with its two scales, and names that stand in cells only', () => {
  const { layers, categories, up } = readChart(readXml(chart), readTheme(undefined), (formula) => ({
    points: formula === 'A!$A$1:$A$3' ? ['一月', '二月', '三月'] : [],
  }))
  expect(categories).toEqual(['一月', '二月', '三月'])
  expect(layers).toMatchObject([
    { kind: 'column', isSecond: false, series: [{ name: '海城 & 南山', color: '#4472c4' }, { color: '#ff0000' }] },
    { kind: 'line', isSecond: true },
  ])
  // stacked figures reach higher than each alone, those below zero lower
  expect(scaleOfLayers(layers.slice(0, 1), up)).toMatchObject({ least: -20, most: 80 })
})

// Words are no figures, so the three points stand at 1, 2 and 3. The lowest is near enough to
// zero, compared with their spread, for the scale to begin there; steps of 0.5 end at 3.
test('points of a scatter chart stand side by side where their places are words', () => {
  const words =
    '<c:strRef><c:strCache><c:pt idx="0"><c:v>甲</c:v></c:pt><c:pt idx="1"><c:v>乙</c:v></c:pt></c:strCache></c:strRef>'
  const scatter = `<c:chartSpace><c:chart><c:plotArea><c:scatterChart><c:ser><c:xVal>${words}</c:xVal><c:yVal>${figures(3, 5, 4)}</c:yVal></c:ser></c:scatterChart></c:plotArea></c:chart></c:chartSpace>`
  expect(scaleAcross(readChart(readXml(scatter), readTheme(undefined)))).toMatchObject({ least: 0, most: 3 })
})

test('letters of a chart have the sizes that the file gives them', () => {
  // Sizes are in hundredths of a point: 900 is 9 points or 12 pixels, 1800 is 18 points or 24
  // pixels.
  const letters = (size: number): string => `<c:txPr><a:p><a:pPr><a:defRPr sz="${size}"/></a:pPr></a:p></c:txPr>`
  // The first size belongs to an axis, the second to the whole chart. Legend and labels have none
  // of their own and take the latter.
  const sized = chart
    .replace('<c:catAx>', `<c:catAx>${letters(900)}`)
    .replace('</c:chart>', `</c:chart>${letters(1800)}`)
  expect(readChart(readXml(sized), readTheme(undefined)).sizes).toMatchObject({ axes: 12, legend: 24, labels: 24 })
})

test('of kinds that are not drawn the figures are read', () => {
  const waterfall = `<cx:chartSpace><cx:chartData><cx:data id="0">
    <cx:strDim type="cat"><cx:lvl ptCount="2"><cx:pt idx="0">收入</cx:pt><cx:pt idx="1">房租</cx:pt></cx:lvl></cx:strDim>
    <cx:numDim type="val"><cx:lvl ptCount="2"><cx:pt idx="0">9000</cx:pt><cx:pt idx="1">-3200</cx:pt></cx:lvl></cx:numDim>
  </cx:data></cx:chartData><cx:chart/></cx:chartSpace>`
  const { categories, layers } = readChart(readXml(waterfall), readTheme(undefined))
  expect(categories).toEqual(['收入', '房租'])
  expect(layers).toMatchObject([{ series: [{ values: [9000, -3200] }] }])
  expect(layers[0]?.kind).toBeUndefined()
})

// 0.4 of a day is 9 hours and 36 minutes. The zeros of "007" would be lost if it were read as a
// number.
test.each([
  ['times of day', 'numRef', 'numCache', 'h:mm', '0.4', '9:36'],
  ['days', 'numRef', 'numCache', 'yyyy"年"m"月"', '45903', '2025年9月'],
  ['texts that look like numbers', 'strRef', 'strCache', undefined, '007', '007'],
])('%s below a chart are written as in the cells', (_what, reference, cache, format, value, shown) => {
  const code = format ? `<c:formatCode>${format}</c:formatCode>` : ''
  const names = `<c:${reference}><c:${cache}>${code}<c:pt idx="0"><c:v>${value}</c:v></c:pt></c:${cache}></c:${reference}>`
  const lines = `<c:chartSpace><c:chart><c:plotArea><c:lineChart><c:ser><c:cat>${names}</c:cat><c:val>${figures(3)}</c:val></c:ser></c:lineChart></c:plotArea></c:chart></c:chartSpace>`
  expect(readChart(readXml(lines), readTheme(undefined)).categories).toEqual([shown])
})

test('figures below a cell of words are written as the chart says', () => {
  // Puts a format into the cache, which the helper leaves out.
  const shares = figures(0.125).replace('<c:ptCount', '<c:formatCode>0.0%</c:formatCode><c:ptCount')
  const lines = `<c:chartSpace><c:chart><c:plotArea><c:lineChart><c:ser><c:val>${shares}</c:val></c:ser></c:lineChart></c:plotArea></c:chart></c:chartSpace>`
  // The cells are marked as text because of the word at their top. That must not replace the
  // format of the chart, whose cache holds a number.
  const { layers } = readChart(readXml(lines), readTheme(undefined), () => ({ points: ['无', '0.125'], format: '@' }))
  expect(layers).toMatchObject([{ series: [{ format: '0.0%' }] }])
})
