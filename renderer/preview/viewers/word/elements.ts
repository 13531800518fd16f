import type { XmlNode } from '../office/xml'
import type { ElementLook } from './looks'
import type { Look } from './properties'
import type { PageKind, TextPart, WordFile } from './wordFile'

/** Where a text stands. */
export interface Surrounding {
  part: TextPart
  page: PageKind
  /** Of the table around. */
  look?: Look
  /** Inside of a cell or a text box. */
  isInside?: boolean
}

/** Makes elements of texts, also of those in tables and boxes. */
export interface TextBuilder {
  word: WordFile
  signal: AbortSignal
  build: (nodes: readonly XmlNode[], around: Surrounding) => HTMLElement[]
}

export interface TabStop {
  /** Pixels from where the text around begins. */
  at: number
  kind: string
  leader: string
}

/** Of paragraphs that have tabs. */
export const tabStops = new WeakMap<Element, TabStop[]>()

export const dress = (element: HTMLElement, look: ElementLook): void => void Object.assign(element.style, look)

export const create = (name: string, className = '', text = ''): HTMLElement => {
  const element = document.createElement(name)
  if (className) element.className = className
  if (text) element.textContent = text
  return element
}

/** The same paragraph on the next page. */
export function continued(element: HTMLElement): HTMLElement {
  const rest = element.cloneNode(false) as HTMLElement
  dress(rest, { textIndent: '0', paddingTop: '0', marginTop: '0' })
  delete rest.dataset.newPage
  const stops = tabStops.get(element)
  if (stops) tabStops.set(rest, stops)
  return rest
}
