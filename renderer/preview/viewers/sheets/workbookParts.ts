/** What the reader of tables leaves out stands in the XML of newer workbooks. */
import type { WorkBook } from '@e965/xlsx'
import { readTheme } from '../office/colors'
import { type ReadPart, readXmlPart, relationsOf } from '../office/parts'
import { childrenOf, descend } from '../office/xml'
import { type CellLook, columnIndex, readCellLooks, readLooks } from './cellLooks'
import { rowsOf, textOf } from './cells'
import { readDrawings, type SheetDrawing } from './readDrawings'

export interface SheetParts {
  /** The look of each cell, row by row. */
  cellLooks: number[][]
  drawings: SheetDrawing[]
  hasGrid: boolean
}

interface WorkbookParts {
  looks: CellLook[]
  /** By their names. */
  sheets: Map<string, SheetParts>
}

/** @param mostRows further ones aren't shown */
export function readParts(book: WorkBook, mostRows: number): WorkbookParts {
  const { files } = book as { files?: Record<string, { content: Uint8Array } | undefined> }
  const read: ReadPart = (path) => files?.[path]?.content
  const relations = relationsOf(read, 'xl/workbook.xml')
  const theme = readTheme(readXmlPart(read, 'xl/theme/theme1.xml'))
  const sheets = childrenOf(descend(readXmlPart(read, 'xl/workbook.xml'), 'sheets'), 'sheet')
  const readSheet = (path: string): SheetParts => {
    const text = new TextDecoder().decode(read(path))
    return {
      cellLooks: readCellLooks(text, mostRows),
      drawings: readDrawings(read, path, theme, (formula) => readCells(book, formula)),
      hasGrid: !/<(?:\w+:)?sheetView\s[^>]*showGridLines="(?:0|false)"/.test(text.slice(0, 5000)),
    }
  }
  return {
    looks: readLooks(readXmlPart(read, 'xl/styles.xml'), theme),
    sheets: new Map(
      sheets.map(({ attributes }) => [attributes.name ?? '', readSheet(relations.get(attributes['r:id'] ?? '') ?? '')]),
    ),
  }
}

/** @param formula like "'Half a year'!$B$2:$B$7" */
function readCells(book: WorkBook, formula: string): (string | number | undefined)[] {
  const [, quoted, bare, left = '', top, right = left, bottom = top] =
    /^(?:'(.+)'|([^!]+))!\$?([A-Z]+)\$?(\d+)(?::\$?([A-Z]+)\$?(\d+))?$/.exec(formula) ?? []
  const rows = rowsOf(book.Sheets[quoted?.replaceAll("''", "'") ?? bare ?? ''])
  return rows.slice(Number(top) - 1, Number(bottom)).flatMap((row) =>
    Array.from({ length: columnIndex(right) - columnIndex(left) + 1 }, (_, index) => {
      const cell = row?.[columnIndex(left) + index]
      return cell?.t === 'n' ? Number(cell.v) : cell && textOf(cell)
    }),
  )
}
