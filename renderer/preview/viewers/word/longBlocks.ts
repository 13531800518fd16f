/**
 * The browser lays out a paragraph or a table as a whole, and again whenever it changes. Long ones are therefore cut into
 * pieces before they come to their pages, which join as many as they have room for.
 */
import { endOfPiece } from '../endOfPiece'
import type { Steps } from '../office/Turn'
import { continued } from './elements'

/** Letters, or as much work as they are. Most pages have less. */
const MOST = 4000
/** What an element costs, in letters. */
const ELEMENT = 6

/** Pieces that begin in the middle of something. */
const goesOn = new WeakSet<Element>()

/** Stops counting behind the limit. */
function weigh(node: Node, limit = MOST): number {
  const walker = document.createTreeWalker(node, NodeFilter.SHOW_ELEMENT | NodeFilter.SHOW_TEXT)
  let weight = 0
  for (let one: Node | null = node; one && weight <= limit; one = walker.nextNode())
    weight += one instanceof Text ? one.length : ELEMENT
  return weight
}

/** Leaves its beginning in the block and answers what follows, piece by piece. */
export function* cutLong(block: HTMLElement): Steps<HTMLElement[]> {
  return weigh(block) > MOST ? yield* cut(block) : []
}

function* cut(element: Element): Steps<HTMLElement[]> {
  if (element instanceof HTMLTableElement) return yield* cutTable(element)
  if (element instanceof HTMLTableRowElement) return yield* cutRow(element)
  const isText = element.tagName === 'P' || (/^(SPAN|A)$/.test(element.tagName) && !element.className)
  return isText || /^(TBODY|TD)$/.test(element.tagName) ? yield* cutSequence(element as HTMLElement) : []
}

const emptyLike = (element: HTMLElement): HTMLElement =>
  element.tagName === 'P' ? continued(element) : (element.cloneNode(false) as HTMLElement)

function* cutSequence(element: HTMLElement): Steps<HTMLElement[]> {
  const pieces: HTMLElement[] = []
  let current = element
  let weight = 0
  const add = (child: ChildNode, more: number): void => {
    if (weight > 0 && weight + more > MOST) {
      pieces.push((current = emptyLike(element)))
      weight = 0
    }
    if (child.parentNode !== current) current.append(child)
    weight += more
  }
  // they leave the element one by one
  const children = [...element.childNodes]
  for (const child of children) {
    yield
    const childWeight = weigh(child)
    if (childWeight <= MOST) add(child, childWeight)
    else {
      add(child, MOST)
      for (const part of child instanceof Text ? cutText(child) : yield* cut(child as HTMLElement)) {
        if (part instanceof Element) goesOn.add(part)
        add(part, MOST)
      }
    }
  }
  return pieces
}

function cutText(text: Text): Text[] {
  const { data } = text
  const parts: Text[] = []
  let at = 0
  while (at < data.length) {
    const end = endOfPiece(data, at, MOST)
    if (at === 0) text.data = data.slice(0, end)
    else parts.push(new Text(data.slice(at, end)))
    at = end
  }
  return parts
}

function* cutTable(table: HTMLTableElement): Steps<HTMLElement[]> {
  const columns = table.querySelector(':scope > colgroup')
  const bodies = yield* cutSequence(table.tBodies[0]!)
  return bodies.map((body) => {
    const piece = table.cloneNode(false) as HTMLElement
    if (columns) piece.append(columns.cloneNode(true))
    piece.append(body)
    return piece
  })
}

/** Cells go on beside one another. */
function* cutRow(row: HTMLTableRowElement): Steps<HTMLElement[]> {
  const cells: { cell: HTMLElement; pieces: HTMLElement[] }[] = []
  for (const cell of row.cells) cells.push({ cell, pieces: yield* cutSequence(cell) })
  const count = Math.max(...cells.map(({ pieces }) => pieces.length))
  if (count > 0) row.style.height = ''
  return Array.from({ length: count }, (_, index) => {
    const piece = emptyLike(row)
    piece.append(...cells.map(({ cell, pieces }) => pieces[index] ?? emptyLike(cell)))
    return piece
  })
}

/** Puts the next piece back to what it was cut from. */
export function join(block: Element, more: Element): void {
  if (block instanceof HTMLTableElement) return joinParts(block.tBodies[0]!, (more as HTMLTableElement).tBodies[0]!)
  block.append(...more.childNodes)
}

function joinParts(block: Element, more: Element): void {
  const [last, first] = [block.lastElementChild, more.firstElementChild]
  if (last && first && goesOn.has(first)) {
    first.remove()
    if (last instanceof HTMLTableRowElement)
      for (const [index, cell] of [...last.cells].entries()) {
        const next = (first as HTMLTableRowElement).cells[index]
        if (next) joinParts(cell, next)
      }
    else join(last, first)
  }
  block.append(...more.childNodes)
}
