/*
 * Checks in a real browser what reaches the clipboard when cells of a shown table are selected and
 * copied. Each test builds a small workbook or CSV text, shows it, selects by mouse or keyboard,
 * copies, and compares what is pasted: the plain text and, for workbooks, the rows of the table
 * too. The selection has to be in place before the copy, so several tests first wait for its name,
 * such as B1:B2, to appear or for the cells to be visible.
 */
import { utils, type WorkSheet, write } from '@e965/xlsx'
import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { endShow } from '../../../shell/showForTest'
import { copy, drag, middleOf, paste, show, text } from '../showFile'

afterEach(endShow)

const file = (sheet: WorkSheet): string =>
  text(write({ SheetNames: ['甲'], Sheets: { 甲: sheet } }, { type: 'array' }) as BlobPart)

/**
 * Without `exact`, the name 1/1 would also match 1/10 and 11/1.
 */
const cell = (name: string) => page.getByRole('cell', { name, exact: true })
const table = (): Element => document.querySelector('[role="table"]')!
/**
 * The browser stops at the real end, so any figure larger than the table will do.
 */
const scrollToEnd = (): void => table().parentElement!.scrollTo(1e6, 1e6)

/**
 * Each text names its own row and column, counted from 1, so a cell that is missing or out of
 * place shows up in the comparison.
 */
const VALUES = Array.from({ length: 600 }, (_, row) =>
  Array.from({ length: 27 }, (_, column) => `${row + 1}/${column + 1}`),
)
const textOf = (rows: string[][]): string => rows.map((row) => row.join('\t')).join('\n')

test('all cells of a sheet are copied, from the first to the last one pressed', async () => {
  await show('xlsx', file(utils.aoa_to_sheet(VALUES)))
  await cell('1/1').click()
  scrollToEnd()
  await cell('600/27').click({ modifiers: ['Shift'] })
  await copy()
  await expect.poll(paste).toEqual({ text: textOf(VALUES), rows: VALUES })
})

test('all of a sheet that was just chosen is copied, not only what is on the screen', async () => {
  const Sheets = { 甲: utils.aoa_to_sheet([['一']]), 乙: utils.aoa_to_sheet(VALUES) }
  await show('xlsx', text(write({ SheetNames: ['甲', '乙'], Sheets }, { type: 'array' }) as BlobPart))
  await page.getByRole('radio', { name: '乙' }).click()
  // The keys must not be pressed before the second sheet is there, or they could meet the first
  // one.
  await expect.element(cell('1/1')).toBeVisible()
  await userEvent.keyboard('{Control>}a{/Control}')
  // AA is the 27th column, so this name covers all of VALUES.
  await expect.element(page.getByText('A1:AA600')).toBeInTheDocument()
  await copy()
  await expect.poll(paste).toEqual({ text: textOf(VALUES), rows: VALUES })
})

test('a drag that goes on over the edge takes the cells that scroll by, too', async () => {
  await show('xlsx', file(utils.aoa_to_sheet(VALUES)))
  await expect.element(cell('2/2')).toBeVisible()
  const from = middleOf(cell('2/2').element())
  const scroller = table().parentElement!
  const { bottom } = scroller.getBoundingClientRect()
  // The last point lies 5 pixels below the scroller, and the table has to scroll on from there by
  // more than 1000 pixels.
  await drag([from, [from[0] + 90, from[1] + 50], [from[0] + 90, bottom + 5]], () =>
    expect.poll(() => scroller.scrollTop).toBeGreaterThan(1000),
  )
  const name = page.getByText(/^B2:C\d+$/)
  await expect.element(name).toBeInTheDocument()
  // How far the selection gets depends on timing, so the last row is read from its name. With
  // B2:C60 the slices below take rows 2 to 60, which are indexes 1 to 59, and columns B and C.
  const last = Number(name.element().textContent.slice('B2:C'.length))
  expect(last).toBeGreaterThan(50)
  await copy()
  const rows = VALUES.slice(1, last).map((row) => row.slice(1, 3))
  await expect.poll(paste).toEqual({ text: textOf(rows), rows })
})

test('hidden cells stay out, merged ones stay whole, and texts are what they were', async () => {
  const sheet = utils.aoa_to_sheet([
    ['标题', '', '', '尾'],
    ['007', '藏', '说 "明"\n<后文>', 3.5],
    ['藏'],
    ['', '', '', '末'],
  ])
  sheet['!merges'] = [{ s: { r: 0, c: 0 }, e: { r: 0, c: 2 } }]
  sheet['!cols'] = [{}, { hidden: true }]
  sheet['!rows'] = [{}, {}, { hidden: true }]
  sheet.D2!.z = '¥0.00'
  await show('xlsx', file(sheet))
  await cell('标题').click()
  await userEvent.keyboard('{Control>}a{/Control}')
  await copy()
  // Column B and row 3 are hidden. The merged title covers A and C of what is left: the text keeps
  // an empty place for C, while the table has one cell for both. The line break needs quotes in
  // the text, and is no text at all in the table.
  await expect.poll(paste).toEqual({
    text: '标题\t\t尾\n007\t"说 ""明""\n<后文>"\t¥3.50\n\t\t末',
    rows: [
      ['标题', '尾'],
      ['007', '说 "明"<后文>', '¥3.50'],
      ['', '', '末'],
    ],
  })
})

test('words within a cell are selected as everywhere, and a click or Escape lets go of cells', async () => {
  await show('csv', text('一段较长的文字,乙\n丙,丁'))
  await cell('一段较长的文字').dblClick()
  // Which letters a double click takes is up to the browser, so the test asks for the selection
  // instead of fixing the words.
  const words = getSelection()!.toString()
  await copy()
  expect((await paste()).text).toBe(words)

  const name = page.getByText('B1:B2')
  const select = async () => {
    await cell('乙').click()
    await cell('丁').click({ modifiers: ['Shift'] })
    await expect.element(name).toBeInTheDocument()
  }
  for (const letGo of [() => cell('丙').click(), () => userEvent.keyboard('{Escape}')]) {
    await select()
    await letGo()
    await expect.element(name).not.toBeInTheDocument()
  }
  await select()
  await copy()
  await expect.poll(paste).toMatchObject({ text: '乙\n丁' })
})

// The three stand before a filled cell, at the end of a row, and before an empty cell.
test.each(['甲', '乙', '丙'])('three clicks in a cell select its words alone: %s', async (words) => {
  await show('csv', text('甲,乙\n丙,,丁'))
  await cell(words).tripleClick()
  expect(getSelection()!.toString().trim()).toBe(words)
  await copy()
  expect((await paste()).text.trim()).toBe(words)
})
