/** How wide the columns of tables become. What a file says are wishes, unless it calls them fixed: words stay whole. */
import type { Steps } from '../office/Turn'
import { create } from './elements'

/** Longer lines may be broken to make room for a word. */
const LONG_LINE = 100
const LEAST_WIDTH = 50

export const addUp = (widths: readonly number[]): number => widths.reduce((sum, width) => sum + width, 0)

const columnsOf = (table: HTMLElement): HTMLElement[] => [
  ...table.querySelectorAll<HTMLElement>(':scope > colgroup > col'),
]

/** @param widths nothing but zeros: the words decide */
export function buildColumns(widths: readonly number[]): HTMLElement {
  const group = create('colgroup')
  group.append(...widths.map(() => create('col')))
  if (addUp(widths) > 0) setWidths([...group.children] as HTMLElement[], widths)
  return group
}

function setWidths(columns: readonly HTMLElement[], widths: readonly number[]): void {
  const whole = addUp(widths)
  for (const [index, column] of columns.entries()) column.style.width = `${(widths[index]! / whole) * 100}%`
}

const measure = (table: HTMLElement): number[] => columnsOf(table).map((column) => column.offsetWidth)

/** What the columns need for their longest words, or for their longest lines. */
function* measureNeeds([table, ...later]: readonly HTMLElement[], what: 'words' | 'lines'): Steps<number[]> {
  const measureOne = (piece: HTMLElement): number[] => {
    piece.dataset.needs = what
    const widths = measure(piece)
    delete piece.dataset.needs
    return widths
  }
  let needs = measureOne(table!)
  for (const piece of later) {
    yield
    table!.after(piece)
    const others = measureOne(piece)
    needs = needs.map((width, index) => Math.max(width, others[index]!))
    piece.remove()
  }
  // the browser rounds widths when it lays out the table
  return needs.map((width) => width + 1)
}

/**
 * Makes room for words in the tables of a block that has its place.
 * @param later pieces of the block for the next pages: a table has the same columns on all of them
 */
export function* settleColumns(block: HTMLElement, later: readonly HTMLElement[]): Steps<void> {
  for (const table of [block, ...block.querySelectorAll('table')])
    if (table.dataset.wished !== undefined) yield* settle([table, ...(table === block ? later : [])])
}

function* settle(pieces: readonly HTMLElement[]): Steps<void> {
  const [table] = pieces as [HTMLElement]
  const words = yield* measureNeeds(pieces, 'words')
  let widths = measure(table)
  for (const piece of pieces) delete piece.dataset.wished
  const hasWidths = table.style.tableLayout === 'fixed'
  if (hasWidths && widths.every((width, index) => words[index]! <= width + 1)) return

  const lines = yield* measureNeeds(hasWidths ? [table] : pieces, 'lines')
  const room = widthOfPlace(table)
  if (!hasWidths && addUp(widths) > room) widths = widths.map((width) => Math.min(width, room / widths.length))
  widths = makeRoom(widths, { needs: hasWidths ? words : lines, lines, room })
  for (const piece of pieces) {
    piece.style.tableLayout = 'fixed'
    piece.style.width = `${addUp(widths)}px`
    setWidths(columnsOf(piece), widths)
  }
}

function widthOfPlace(table: HTMLElement): number {
  const place = create('div')
  place.style.marginLeft = table.style.marginLeft
  table.before(place)
  const { offsetWidth } = place
  place.remove()
  return offsetWidth
}

interface Needs {
  needs: readonly number[]
  lines: readonly number[]
  room: number
}

/** Gives columns what they need, as far as the page has room and the others have more than they need. */
function makeRoom(given: readonly number[], { needs, lines, room }: Needs): number[] {
  const least = given.map((_width, index) => Math.max(needs[index]!, Math.min(lines[index]!, LONG_LINE)))
  const spare = given.map((width, index) => Math.max(0, width - least[index]!))
  const missing = given.map((width, index) => Math.max(0, needs[index]! - width))
  const free = Math.max(0, room - addUp(given))
  const more = share(free + addUp(spare), missing)
  const taken = Math.max(0, addUp(more) - free) / (addUp(spare) || 1)
  return keepShortWords(
    given.map((width, index) => width + more[index]! - spare[index]! * taken),
    needs,
  )
}

/** A word that is broken in any case, such as an address, leaves its room to shorter ones that it keeps whole. */
function keepShortWords(given: readonly number[], needs: readonly number[]): number[] {
  const broken = [...given.keys()].filter((index) => given[index]! < needs[index]!)
  const shares = share(
    addUp(broken.map((index) => given[index]!)),
    broken.map((index) => needs[index]!),
  )
  if (shares.some((width) => width < LEAST_WIDTH)) return [...given]
  return given.map((width, index) => shares[broken.indexOf(index)] ?? width)
}

/** Who needs most has to be content with what is left. */
function share(whole: number, needs: readonly number[]): number[] {
  const shares = [...needs]
  let left = whole
  for (const index of [...needs.keys()].toSorted((one, other) => needs[one]! - needs[other]!)) {
    shares[index] = Math.min(needs[index]!, left)
    left -= shares[index]
  }
  return shares
}
