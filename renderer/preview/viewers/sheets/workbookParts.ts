/** What the reader of tables leaves out stands in the XML of newer workbooks. */
import type { WorkBook, WorkSheet } from '@e965/xlsx'
import type { ChartData } from '../charts/readChart'
import { readTheme } from '../office/colors'
import { type ReadPart, readXmlPart, relatedPath, relationsOf } from '../office/parts'
import { childrenOf, descend, type XmlNode } from '../office/xml'
import { type CellLook, readCellLooks, readLooks } from './cellLooks'
import { rowsOf, textOf } from './cells'
import { takeCellPictures } from './cellPictures'
import { readPlace } from './layout'
import { type ReadRuns, takeInlineTexts } from './richText'
import { readDrawings, type SheetDrawing } from './readDrawings'
import type { SheetArea } from './workbook'

export interface SheetParts {
  /** The look of each cell, row by row. */
  cellLooks: number[][]
  /** Charts write the cells of any sheet as these are written: it is called when all formats are known. */
  readDrawings: () => SheetDrawing[]
  hasGrid: boolean
}

export interface WorkbookParts {
  looks: CellLook[]
  /** What fills cells of each look; undefined in older files. */
  fills?: (string | undefined)[]
  /** How figures of each look are written; undefined: the reader of tables knows it. */
  formats: (string | undefined)[]
  readRuns?: ReadRuns
  /** The sheet that was open when the file was saved, counted with the hidden ones. */
  openSheet: number
  /** By their names. */
  sheets: Map<string, SheetParts>
}

/** @param mostRows further ones aren't shown */
export function readParts(book: WorkBook, mostRows: number): WorkbookParts {
  const { files } = book as { files?: Record<string, { content: Uint8Array } | undefined> }
  const read: ReadPart = (path) => files?.[path]?.content
  const path = relatedPath(read, '', 'officeDocument') ?? 'xl/workbook.xml'
  const beside = (use: string): XmlNode | undefined => readXmlPart(read, relatedPath(read, path, use) ?? '')
  const relations = relationsOf(read, path)
  const theme = readTheme(beside('theme'))
  const main = readXmlPart(read, path)
  const sheets = childrenOf(descend(main, 'sheets'), 'sheet')
  const picturesIn = takeCellPictures(book, read, path)
  const readSheet = (name: string, path: string): SheetParts => {
    const text = new TextDecoder().decode(read(path))
    takeInlineTexts(book.Sheets[name], text)
    return {
      cellLooks: readCellLooks(text, mostRows),
      readDrawings: () => [
        ...readDrawings(read, path, theme, (formula) => readCells(book, formula)),
        ...picturesIn(name),
      ],
      hasGrid: !/<(?:\w+:)?sheetView\s[^>]*showGridLines="(?:0|false)"/.test(text.slice(0, 5000)),
    }
  }
  return {
    ...readLooks(beside('styles'), theme),
    openSheet: Number(descend(main, 'bookViews', 'workbookView')?.attributes.activeTab) || 0,
    sheets: new Map(
      sheets.map(({ attributes: { name = '', 'r:id': id = '' } }) => [name, readSheet(name, relations.get(id) ?? '')]),
    ),
  }
}

/** @param formula like "'Half a year'!$B$2:$B$7" */
function readCells(book: WorkBook, formula: string): ChartData {
  const { sheet = '', area } = readPlace(formula)
  return area ? readArea(book.Sheets[sheet], area) : { points: [] }
}

/** Row by row. */
export function readArea(sheet: WorkSheet | undefined, { top, bottom, left, right }: SheetArea): ChartData {
  const cells = rowsOf(sheet)
    .slice(top, bottom + 1)
    .flatMap((row) => Array.from({ length: right - left + 1 }, (_, index) => row?.[left + index]))
  const first = cells.find((cell) => cell && cell.t !== 'z')
  return {
    points: cells.map((cell) => cell && (cell.t === 'n' ? String(cell.v) : textOf(cell) || undefined)),
    format: first && (first.t === 'n' ? String(first.z ?? 'General') : '@'),
  }
}
