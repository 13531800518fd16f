/** What the reader of tables leaves out stands in the XML of newer workbooks. */
import type { WorkBook, WorkSheet } from '@e965/xlsx'
import type { ReadCells } from '../charts/readChart'
import { readTheme } from '../office/colors'
import { type ReadPart, readXmlPart, relationsOf } from '../office/parts'
import { childrenOf, descend } from '../office/xml'
import { type CellLook, columnIndex, readCellLooks, readLooks } from './cellLooks'
import { rowsOf, textOf } from './cells'
import { readDrawings, type SheetDrawing } from './readDrawings'
import type { SheetArea } from './workbook'

type Cells = ReturnType<ReadCells>

export interface SheetParts {
  /** The look of each cell, row by row. */
  cellLooks: number[][]
  drawings: SheetDrawing[]
  hasGrid: boolean
}

export interface WorkbookParts {
  looks: CellLook[]
  /** What fills cells of each look; undefined in older files. */
  fills?: (string | undefined)[]
  /** The sheet that was open when the file was saved, counted with the hidden ones. */
  openSheet: number
  /** By their names. */
  sheets: Map<string, SheetParts>
}

/** @param mostRows further ones aren't shown */
export function readParts(book: WorkBook, mostRows: number): WorkbookParts {
  const { files } = book as { files?: Record<string, { content: Uint8Array } | undefined> }
  const read: ReadPart = (path) => files?.[path]?.content
  const relations = relationsOf(read, 'xl/workbook.xml')
  const theme = readTheme(readXmlPart(read, 'xl/theme/theme1.xml'))
  const main = readXmlPart(read, 'xl/workbook.xml')
  const sheets = childrenOf(descend(main, 'sheets'), 'sheet')
  const readSheet = (path: string): SheetParts => {
    const text = new TextDecoder().decode(read(path))
    return {
      cellLooks: readCellLooks(text, mostRows),
      drawings: readDrawings(read, path, theme, (formula) => readCells(book, formula)),
      hasGrid: !/<(?:\w+:)?sheetView\s[^>]*showGridLines="(?:0|false)"/.test(text.slice(0, 5000)),
    }
  }
  return {
    ...readLooks(readXmlPart(read, 'xl/styles.xml'), theme),
    openSheet: Number(descend(main, 'bookViews', 'workbookView')?.attributes.activeTab) || 0,
    sheets: new Map(
      sheets.map(({ attributes }) => [attributes.name ?? '', readSheet(relations.get(attributes['r:id'] ?? '') ?? '')]),
    ),
  }
}

/** @param formula like "'Half a year'!$B$2:$B$7" */
function readCells(book: WorkBook, formula: string): Cells {
  const [, quoted, bare, left = '', top, right = left, bottom = top] =
    /^(?:'(.+)'|([^!]+))!\$?([A-Z]+)\$?(\d+)(?::\$?([A-Z]+)\$?(\d+))?$/.exec(formula) ?? []
  if (!left) return []
  return readArea(book.Sheets[quoted?.replaceAll("''", "'") ?? bare ?? ''], {
    top: Number(top) - 1,
    bottom: Number(bottom) - 1,
    left: columnIndex(left),
    right: columnIndex(right),
  })
}

/** Row by row. */
export const readArea = (sheet: WorkSheet | undefined, { top, bottom, left, right }: SheetArea): Cells =>
  rowsOf(sheet)
    .slice(top, bottom + 1)
    .flatMap((row) =>
      Array.from({ length: right - left + 1 }, (_, index) => {
        const cell = row?.[left + index]
        return cell?.t === 'n' ? Number(cell.v) : cell && textOf(cell)
      }),
    )
