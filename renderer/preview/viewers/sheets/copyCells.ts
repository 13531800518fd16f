import type { Cell } from './cells'

/**
 * The selected cells as other tables take them: a line for each row, tabs between columns. Undefined where the selection
 * lies within one cell.
 */
export function copyCells(table: Element, cellsOf: (row: number) => readonly Cell[]): string | undefined {
  const selection = document.getSelection()
  const selected = [...table.querySelectorAll('[role="cell"]')].filter((cell) => selection?.containsNode(cell, true))
  if (selected.length < 2) return undefined
  const places = selected.map((cell) => ({
    row: Number(cell.parentElement!.ariaRowIndex) - 1,
    column: Number(cell.ariaColIndex) - 1,
  }))
  const [first, last] = [Math.min, Math.max].map((pick) => pick(...places.map(({ column }) => column))) as [
    number,
    number,
  ]
  const rows = new Map(places.map(({ row }) => [row, places.filter((place) => place.row === row)]))
  return [...rows]
    .map(([row, inRow]) => {
      const texts = new Map(cellsOf(row).map(({ column, text }) => [column, text]))
      const isSelected = new Set(inRow.map(({ column }) => column))
      return Array.from({ length: last - first + 1 }, (_, index) =>
        isSelected.has(first + index) ? quoted(texts.get(first + index) ?? '') : '',
      ).join('\t')
    })
    .join('\n')
}

const quoted = (text: string): string => (/[\t\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text)
