/** HTML that is pasted or stored may come from anywhere. This takes out of it what would hold up the reading. */
import { Extension } from '@tiptap/core'
import { Plugin } from '@tiptap/pm/state'

/** A field named "nodeName" hides that property of its form, and a picture named "body" that of its document. */
export function removeNames(root: ParentNode): void {
  for (const element of root.querySelectorAll('[name], [id]'))
    for (const name of ['name', 'id']) Element.prototype.removeAttribute.call(element, name)
}

type Cell = HTMLTableCellElement

/** Pasted cells may come without their table or row, so they are grouped by whatever stands around them. */
function groupBy(cells: Iterable<Cell>, around: (cell: Cell) => Node | null): Cell[][] {
  const groups = new Map<Node | null, Cell[]>()
  for (const cell of cells) {
    const key = around(cell)
    if (!groups.has(key)) groups.set(key, [])
    groups.get(key)!.push(cell)
  }
  return [...groups.values()]
}

/** Up to this width, a row may span more columns than any row has cells. */
const MOST_COLUMNS = 64

/** The editor fills up every row to the widest one, so one huge `colspan` would become that many cells in each. */
export function fitSpans(root: ParentNode): void {
  const cells = root.querySelectorAll<Cell>('td, th')
  for (const table of groupBy(cells, (cell) => cell.closest('table'))) {
    const rows = groupBy(table, (cell) => cell.parentNode)
    const columns = rows.reduce((most, row) => Math.max(most, row.length), 0)
    for (const row of rows) {
      const width = row.reduce((sum, { colSpan }) => sum + colSpan, 0)
      let spare = (width > MOST_COLUMNS ? columns : width) - row.length
      for (const cell of row) {
        if (cell.hasAttribute('colspan')) cell.colSpan = Math.min(cell.colSpan, 1 + spare)
        if (cell.hasAttribute('rowspan')) cell.rowSpan = Math.min(cell.rowSpan || 1, rows.length)
        spare -= cell.colSpan - 1
      }
    }
  }
}

/** Does both to what is pasted or dropped. */
export const foreignHtml = Extension.create({
  name: 'foreignHtml',
  addProseMirrorPlugins: () => [
    new Plugin({
      props: {
        transformPastedHTML(html) {
          const template = document.createElement('template')
          template.innerHTML = html
          removeNames(template.content)
          fitSpans(template.content)
          return template.innerHTML
        },
      },
    }),
  ],
})
