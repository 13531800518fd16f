/**
 * Places that the program fills itself after the HTML has been cleaned: formulas and the colours of code. Cleaning their
 * many elements would be slow, and everything in them is made from plain text.
 */
import { colourCode } from './colours'
import { drawFormula } from './formulas'

const PLACES = '[data-formula], .inner-code'

/** The text that a place was filled from, and how much of it has its colours. */
const filled = new WeakMap<Element, { text: string; coloured: number }>()

/** Growing code of this length gets its colours anew only when it has grown by the share. */
const LONG_CODE = 3000
const SHARE = 0.1

function fill(place: HTMLElement): void {
  const text = place.textContent
  if (place.dataset.formula) drawFormula(place)
  else {
    const { language = '', growing } = place.dataset
    const colours = growing && !language ? undefined : colourCode(text, language)
    if (colours) place.innerHTML = colours
  }
  filled.set(place, { text, coloured: text.length })
}

/** Fills the places in some nodes that are still empty. */
export function fillPlaces(nodes: readonly Node[]): void {
  for (const node of nodes) {
    if (!(node instanceof Element)) continue
    for (const place of node.querySelectorAll<HTMLElement>(PLACES)) if (!filled.has(place)) fill(place)
    if (node.matches(PLACES) && !filled.has(node)) fill(node as HTMLElement)
  }
}

export const isFilled = (node: Node): node is HTMLElement => node instanceof Element && filled.has(node)

/** Whether a filled place can stand for a fresh one, which may hold a longer text. */
export function keepPlace(old: HTMLElement, fresh: Node): boolean {
  const before = filled.get(old)
  const text = fresh.textContent ?? ''
  if (!before || !old.cloneNode(false).isEqualNode(fresh.cloneNode(false))) return false
  if (text === before.text) return true
  const isLittle = text.length > LONG_CODE && text.length < before.coloured * (1 + SHARE)
  if (!old.dataset.growing || !isLittle || !text.startsWith(before.text)) return false
  old.append(text.slice(before.text.length))
  before.text = text
  return true
}
