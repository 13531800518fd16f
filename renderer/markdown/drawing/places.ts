/**
 * Places that the program fills itself after the HTML has been cleaned: formulas and code blocks. Cleaning their many
 * elements would be slow, and everything in them is made from plain text.
 */
import { drawCode } from './codeBlock'
import { drawFormula } from './formulas'

const PLACES = '[data-formula], [data-code]'
export const isPlace = (element: Element): boolean => element.matches(PLACES)

/** What the places on the page were filled with. */
const filled = new WeakMap<Node, string>()

function fill(place: HTMLElement, text: string): void {
  filled.set(place, text)
  if (place.dataset.formula) drawFormula(place, text)
  else drawCode(place, text)
}

/** So many characters of formulas one block may hold, and what each formula counts beyond its own; others stay text. */
const MOST_TEX = 20_000
const EACH = 20

/** Fills the places of a block that are still as they came. */
export function fillPlaces(nodes: readonly Node[]): void {
  let tex = 0
  for (const node of nodes) {
    if (!(node instanceof HTMLElement)) continue
    const places = [...node.querySelectorAll<HTMLElement>(PLACES)]
    for (const place of isPlace(node) ? [node, ...places] : places) {
      const text = filled.get(place) ?? place.textContent
      if (place.dataset.formula) tex += text.length + EACH
      if (!filled.has(place) && tex <= MOST_TEX) fill(place, text)
    }
  }
}

export const isFilled = (node: Node): node is HTMLElement => filled.has(node)

/** Brings a filled place up to a fresh one of its kind. */
export function updatePlace(old: HTMLElement, fresh: HTMLElement): void {
  const isSame = old.dataset.growing === fresh.dataset.growing && filled.get(old) === fresh.textContent
  if (fresh.dataset.growing) old.dataset.growing = fresh.dataset.growing
  else delete old.dataset.growing
  if (!isSame) fill(old, fresh.textContent)
}

const KIND = ['data-formula', 'data-code']
export const isSamePlace = (old: Element, fresh: Element): boolean =>
  old.localName === fresh.localName && KIND.every((name) => old.getAttribute(name) === fresh.getAttribute(name))
