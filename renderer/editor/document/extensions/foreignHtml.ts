/** HTML that is pasted or stored may come from anywhere. This takes out of it what would hold up the reading. */
import { Extension } from '@tiptap/core'
import { Slice } from '@tiptap/pm/model'
import { Plugin } from '@tiptap/pm/state'
import type { EditorView } from '@tiptap/pm/view'
import { lowerSigns } from './loweredSigns'
import { gatherPoints } from './pastedPoints'
import { applyStyles } from './pastedStyles'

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

/**
 * The editor gives the n-th cell of a row the width of the n-th `col`. Spreadsheets write equal ones as one with a span: it
 * comes apart, for as many as there are cells.
 */
function unfoldColumns(root: ParentNode): void {
  for (const table of root.querySelectorAll('table')) {
    let cells = [...table.rows].reduce((most, row) => Math.max(most, row.cells.length), 0)
    for (const column of table.querySelectorAll<HTMLTableColElement>(':scope > colgroup > col')) {
      for (let more = Math.min(column.span, cells); more > 1; more--) column.after(column.cloneNode())
      cells -= column.span
    }
  }
}

/**
 * In the editor a picture is a block. The paragraph that it begins elsewhere would stay as an empty line before it, and so
 * would a line break beside it.
 */
export function freePictures(root: ParentNode): void {
  // an item begins with a paragraph, be it empty
  for (const picture of root.querySelectorAll('p:not(li > :first-child) img')) {
    const paragraph = picture.closest('p')!
    for (const beside of [picture.previousSibling, picture.nextSibling])
      if (beside instanceof HTMLBRElement) beside.remove()
    const before = new Range()
    before.setStart(paragraph, 0)
    before.setEndBefore(picture)
    if (before.toString().trim()) continue
    paragraph.before(picture)
    if (!paragraph.textContent.trim() && !paragraph.querySelector('img')) paragraph.remove()
  }
}

/** A single cell with one paragraph would part the sentence that it is pasted into: it is its words. */
function joinSentence(slice: Slice, { state }: EditorView): Slice {
  const { parent } = state.selection.$from
  if (!slice.content.firstChild?.type.spec.tableRole || !parent.isTextblock || parent.content.size === 0) return slice
  let { content } = slice
  while (content.childCount === 1 && !content.firstChild!.isTextblock) ({ content } = content.firstChild!)
  const isLine = content.childCount === 1 && content.firstChild!.type.name === 'paragraph'
  return isLine ? new Slice(content, 1, 1) : slice
}

/** On an empty line the first paragraph keeps its alignment. Elsewhere its words join the line that is there. */
function keepAlignment(slice: Slice, { state }: EditorView): Slice {
  const { parent } = state.selection.$from
  const isEmptyLine = parent.type.name === 'paragraph' && parent.content.size === 0
  const isAligned = slice.openStart === 1 && Boolean(slice.content.firstChild?.attrs.textAlign)
  return isEmptyLine && isAligned ? new Slice(slice.content, 0, slice.openEnd) : slice
}

/** Does all that to what is pasted or dropped, which may have a style sheet, too. */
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
          unfoldColumns(template.content)
          freePictures(template.content)
          lowerSigns(template.content)
          gatherPoints(template.content)
          applyStyles(template.content)
          return template.innerHTML
        },
        transformPasted: (slice, view) => keepAlignment(joinSentence(slice, view), view),
      },
    }),
  ],
})
