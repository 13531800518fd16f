import type { TaskSearchRow } from '../../../shared/channels/workbench'

/** One row for each conversation: at the place of its first, with the title of its last. */
export function uniqueRows(rows: readonly TaskSearchRow[]): TaskSearchRow[] {
  const byId = new Map<string, TaskSearchRow>()
  for (const row of rows) if (row.id) byId.set(String(row.id), row)
  return [...byId.values()]
}

/** @param rows with their titles in small letters */
export function findRows(rows: readonly { row: TaskSearchRow; name: string }[], query: string): TaskSearchRow[] {
  const wanted = query.trim().toLocaleLowerCase()
  return wanted ? rows.filter(({ name }) => name.includes(wanted)).map(({ row }) => row) : []
}

/** Of rows of one height: those on the screen, and some beside them. */
export function rowsInView(count: number, height: number, top: number, room: number): [from: number, to: number] {
  const SPARE = 8
  const first = Math.floor(top / height)
  return [Math.max(0, first - SPARE), Math.min(count, first + Math.ceil(room / height) + SPARE)]
}
