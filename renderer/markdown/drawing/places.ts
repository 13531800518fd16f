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

/** Fills the places in some nodes that are still as they came. */
export function fillPlaces(nodes: readonly Node[]): void {
  for (const node of nodes) {
    if (!(node instanceof HTMLElement)) continue
    const places = [...node.querySelectorAll<HTMLElement>(PLACES)]
    for (const place of isPlace(node) ? [node, ...places] : places)
      if (!filled.has(place)) fill(place, place.textContent)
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
