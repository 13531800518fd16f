/*
 * Checks the way from a file's bytes to the cells shown, and what the screen asks for while
 * scrolling. Workbooks are built in memory, written and read again through readWorkbook, so no
 * files are needed. Layout and the fetching of rows are tested apart from that, on plain values
 * and a recorded list of questions.
 */
import { utils, write } from '@e965/xlsx'
import { expect, test } from 'vitest'
import { columnName, layOut, visibleArea } from './layout'
import { type RowsQuestion, SheetRows } from './SheetRows'
import { readWorkbook } from './workbook'

test('a workbook shows figures as they were formatted, and only its visible sheets', async () => {
  const sheet = utils.aoa_to_sheet([['房租', 3200.5], [], ['合计']])
  sheet.B1!.z = '¥#,##0.00'
  // The merge reaches beyond the values, to row 3 and column 2 counted from 0. That is why 4 rows
  // and 3 columns are expected below.
  sheet['!merges'] = [{ s: { r: 2, c: 0 }, e: { r: 3, c: 2 } }]
  const book = {
    SheetNames: ['隐藏', '支出'],
    Sheets: { 隐藏: utils.aoa_to_sheet([[1]]), 支出: sheet },
    Workbook: { Sheets: [{ Hidden: 1 as const }, {}] },
  }
  const { sheets, rows } = await readWorkbook(write(book, { type: 'buffer' }) as Uint8Array, 'xlsx')
  expect(sheets).toMatchObject([{ name: '支出', rowCount: 4, columnCount: 3 }])
  // Sheet 0 is the first visible one, as the hidden one isn't counted. The last number is the row
  // before which to stop, so these are rows 0 and 1.
  expect(rows(0, 0, 2)).toEqual([
    [
      { column: 0, text: '房租' },
      { column: 1, text: '¥3,200.50', isNumber: true, look: 1 },
    ],
    [],
  ])
})

test('texts of a CSV file stay as they were written', async () => {
  const { rows } = await readWorkbook(new TextEncoder().encode('编号,公式\n007,=1+1\n2025-09-03,28.00'), 'csv')
  // Begins with row 1, after the heads. Zeros in front, a formula and a date all have to come back
  // letter for letter.
  expect(rows(0, 1, 3).map((row) => row.map(({ text }) => text))).toEqual([
    ['007', '=1+1'],
    ['2025-09-03', '28.00'],
  ])
})

test.each([
  ['quoted texts may hold anything', 'a;"b;""c""\nd";e\r\nf', [['a', 'b;"c"\nd', 'e'], ['f']]],
  [
    'a quotation mark that nothing closes is one like any other',
    `"a,b\nc,"d"\n${'x,y\n'.repeat(9000)}`,
    [
      ['"a', 'b'],
      ['c', 'd'],
    ],
  ],
])('in a CSV file %s', async (_what, text, expected) => {
  const { rows } = await readWorkbook(new TextEncoder().encode(text), 'csv')
  expect(rows(0, 0, 2).map((row) => row.map((cell) => cell.text))).toEqual(expected)
})

test('what is seen of a sheet follows its rows and columns, hidden ones included', async () => {
  const info = {
    name: '',
    rowCount: 1000,
    allRows: 1000,
    columnCount: 4,
    merges: [],
    drawings: [],
    hasGrid: true,
    isChart: false,
  }
  const layout = layOut({ ...info, widths: [100, 0, 100, 100], heights: [[0, 52]] })
  // Column 0 covers 0 to 100, so 90 lies in it. Column 1 has no width, so column 2 follows at 100.
  // Row 0 is 52 high, so 60 lies in row 1.
  expect(visibleArea(layout, 90, 60, 50, 100)).toEqual({ top: 1, bottom: 5, left: 0, right: 2 })
  // Rows count from 0, so 999 is the last of 1000.
  expect(visibleArea(layout, 0, 25_900, 50, 1000)).toMatchObject({ bottom: 999 })
  expect([0, 25, 26, 701, 702].map(columnName)).toEqual(['A', 'Z', 'AA', 'ZZ', 'AAA'])
})

test('an older workbook whose looks are damaged still shows its cells', async () => {
  const book = { SheetNames: ['Costs'], Sheets: { Costs: utils.aoa_to_sheet([['Rent']]) } }
  // the fonts of the former kind are written in another way
  for (const bookType of ['biff8', 'biff5'] as const) {
    const { rows } = await readWorkbook(write(book, { type: 'buffer', bookType }) as Uint8Array, 'xls')
    expect(rows(0, 0, 1)).toMatchObject([[{ text: 'Rent' }]])
  }
})

test('rows come for where the reader is, then for what lies beside it, never for what was scrolled past', async () => {
  const asked: number[] = []
  let last: RowsQuestion
  const rows = new SheetRows([5], (question) => asked.push((last = question).from))
  // Answers the latest question with 100 empty rows, so something must have been asked before it
  // is called.
  const answer = () => rows.take({ ...last, rows: Array.from({ length: 100 }, () => []) })
  for (const row of [0, 150, 1050, 2090]) expect(rows.at(0, row)).toBeUndefined()
  answer()
  // Row 0 is asked for at once, and the others wait for its answer. Then only the block of row
  // 2090 follows; those of 150 and 1050 were scrolled past.
  expect(asked).toEqual([0, 2000])
  rows.at(0, 2090)
  expect(answer()).toBe(true)
  expect(rows.at(0, 2090)).toEqual([])
  expect(answer()).toBe(false)
  rows.at(0, 2090)
  // The block after the reader's comes before the one ahead of it.
  expect(asked).toEqual([0, 2000, 2100, 1900])
})
