/** Some offices put pictures into cells: by a formula that others don't know, and whose result is its own text. */
import type { WorkBook } from '@e965/xlsx'
import { type ReadPart, readPicture, readXmlPart, relationsOf } from '../office/parts'
import { findAll } from '../office/xml'
import { rowsOf } from './cells'
import type { SheetDrawing } from './readDrawings'

/**
 * The prefixes may come in any number and order, so `=_xlfn.DISPIMG("A1",1)` yields `A1`. A call
 * nested inside another formula doesn't match, and its cell keeps its text.
 */
const FORMULA = /^(?:=|_xlfn\.)*DISPIMG\("([^"]+)"/

/** Empties such cells, and answers their pictures. @param path of the part that describes the workbook */
export function takeCellPictures(book: WorkBook, read: ReadPart, path: string): (sheet: string) => SheetDrawing[] {
  const list = [...relationsOf(read, path).values()].find((target) => /\/cellimages\.xml$/i.test(target))
  if (!list) return () => []
  const relations = relationsOf(read, list)
  const pictures = new Map(
    findAll(readXmlPart(read, list), 'pic').map((picture) => {
      const id = findAll(picture, 'blip')[0]?.attributes['r:embed'] ?? ''
      const { name = '', descr = '' } = findAll(picture, 'cNvPr')[0]?.attributes ?? {}
      return [name, { name: descr, picture: readPicture(read, relations.get(id) ?? '') }]
    }),
  )
  // The cells change only when this is called for their sheet, so call it before their texts are
  // read. The formula itself stays in the cell: a second call finds the same pictures again.
  return (name) => {
    const sheet = book.Sheets[name]
    return rowsOf(sheet).flatMap((cells, row) =>
      Array.from(cells ?? []).flatMap((cell, column): SheetDrawing[] => {
        const [, id] = FORMULA.exec(cell?.f ?? '') ?? []
        if (!cell || id === undefined) return []
        // With this type and no written text, `textOf` answers an empty string.
        Object.assign(cell, { t: 'z', v: undefined, w: undefined })
        // Only a merge that begins at this very cell counts. One from row 1, column 1 to row 2,
        // column 3 makes `to` row 3, column 4, just past its end.
        const { e: end } = sheet?.['!merges']?.find(({ s }) => s.r === row && s.c === column) ?? {
          e: { r: row, c: column },
        }
        const corner = { x: 0, y: 0 }
        // An id without a picture still yields an entry, with an empty name and no `picture`.
        return [
          {
            name: '',
            ...pictures.get(id),
            from: { ...corner, row, column },
            to: { ...corner, row: end.r + 1, column: end.c + 1 },
            width: 0,
            height: 0,
            isInCell: true,
          },
        ]
      }),
    )
  }
}
