import { continued } from './elements'

/** Cuts a block that is too long for its page. Undefined: nothing of it fits. @param end where the page ends */
export function splitBlock(block: HTMLElement, end: number): HTMLElement | undefined {
  if (block instanceof HTMLTableElement) return splitTable(block, end)
  return block.tagName === 'P' ? splitParagraph(block, end) : undefined
}

/** How many rows stand above the table on each of its pages. Where all are heads, none is repeated. */
const countHeads = (rows: readonly HTMLTableRowElement[]): number =>
  Math.max(
    0,
    rows.findIndex((row) => row.dataset.head === undefined),
  )

function cutAt(paragraph: HTMLElement, text: Text, at: number): HTMLElement {
  const range = document.createRange()
  range.setStart(text, at)
  range.setEnd(paragraph, paragraph.childNodes.length)
  const rest = continued(paragraph)
  rest.append(range.extractContents())
  return rest
}

const findLong = (elements: readonly Element[], end: number): number =>
  elements.findIndex((element) => element.getBoundingClientRect().bottom > end)

function splitTable(table: HTMLTableElement, end: number): HTMLElement | undefined {
  const rows = [...table.rows]
  const first = findLong(rows, end)
  const heads = countHeads(rows)
  if (first <= heads) return undefined
  // cells over several rows stay whole
  const isOpen = (at: number): boolean =>
    rows.slice(0, at).some((row, index) => [...row.cells].some(({ rowSpan }) => index + rowSpan > at))
  let cut = first
  while (cut > heads && isOpen(cut)) cut--
  if (cut <= heads) cut = first
  const repeated = rows.slice(0, heads).map((row) => row.cloneNode(true) as HTMLTableRowElement)
  for (const row of repeated) row.dataset.repeated = ''
  return continuedTable(table, [...repeated, ...rows.slice(cut)])
}

function continuedTable(table: HTMLTableElement, rows: Node[]): HTMLElement {
  const rest = table.cloneNode(false) as HTMLTableElement
  const columns = table.querySelector('colgroup')
  if (columns) rest.append(columns.cloneNode(true))
  const body = document.createElement('tbody')
  body.append(...rows)
  rest.append(body)
  return rest
}

/** Cuts a table in a row that would fill more than a page. Undefined: nothing of it can go on. */
export function splitLongRow(table: HTMLTableElement, end: number): HTMLElement | undefined {
  const rows = [...table.rows]
  const first = findLong(rows, end)
  const row = rows[first]
  if (!row) return undefined
  const rest = row.cloneNode(false) as HTMLTableRowElement
  for (const one of [row, rest]) one.style.height = ''
  // all are measured before any of them changes the row
  const cuts = [...row.cells].map((cell) => ({ cell, at: findLong([...cell.children], end) }))
  for (const { cell, at } of cuts) {
    const blocks = [...cell.children] as HTMLElement[]
    const goesOn = at < 0 ? undefined : splitBlock(blocks[at]!, end)
    const more = cell.cloneNode(false) as HTMLTableCellElement
    if (goesOn) more.append(goesOn)
    // what can't be cut stays if it is the first, or nothing would ever fit
    if (at >= 0) more.append(...blocks.slice(goesOn || at === 0 ? at + 1 : at))
    rest.append(more)
  }
  const following = [...(rest.textContent || rest.querySelector('svg') ? [rest] : []), ...rows.slice(first + 1)]
  return following.length > 0 ? continuedTable(table, following) : undefined
}

function splitParagraph(paragraph: HTMLElement, end: number): HTMLElement | undefined {
  const { lineHeight, paddingTop, paddingBottom } = getComputedStyle(paragraph)
  const height = Number.parseFloat(lineHeight)
  const { top, bottom } = paragraph.getBoundingClientRect()
  const [first, last] = [top + Number.parseFloat(paddingTop), bottom - Number.parseFloat(paddingBottom)]
  // neither a first nor a last line stands alone
  if (first + 2 * height > end + 1 || paragraph.querySelector(':is(img, svg, math):not([data-on-page] *)'))
    return undefined
  const limit = (last - end < 1.5 * height ? last - 2 * height : end) + 1
  /** Letters may be higher than their lines. */
  const endOf = (range: Range): number => {
    const rect = [...range.getClientRects()].at(-1)
    return rect ? (rect.top + rect.bottom + height) / 2 : -Infinity
  }
  const walker = document.createTreeWalker(paragraph, NodeFilter.SHOW_TEXT)
  const range = document.createRange()
  for (let node = walker.nextNode(); node; node = walker.nextNode()) {
    const text = node as Text
    range.selectNodeContents(text)
    if (endOf(range) <= limit) continue
    const isAbove = (at: number): boolean => {
      range.setStart(text, at)
      range.setEnd(text, Math.min(at + 1, text.length))
      return endOf(range) <= limit
    }
    let [low, high] = [0, text.length]
    while (low < high) {
      const middle = (low + high) >> 1
      if (isAbove(middle)) low = middle + 1
      else high = middle
    }
    const rest = cutAt(paragraph, text, low)
    if (!paragraph.textContent?.trim()) {
      paragraph.append(...rest.childNodes)
      return undefined
    }
    return rest.textContent ? rest : undefined
  }
  return undefined
}
