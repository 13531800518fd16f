import type { Steps } from '../office/Turn'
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
  buildInSteps: (nodes: readonly XmlNode[], around: Surrounding) => Steps<HTMLElement[]>
}

export interface TabStop {
  /** Pixels from where the text around begins. */
  at: number
  kind: string
  leader: string
}

/** Where no stop was set, there is one every half inch. */
export const USUAL_STOP = 48

/** Of paragraphs whose tabs have to be measured. */
export const tabStops = new WeakMap<Element, TabStop[]>()

export function dress({ style }: HTMLElement, look: ElementLook): void {
  // the browser would try to understand "undefined"
  for (const [name, value] of Object.entries(look)) if (value !== undefined) style[name as 'color'] = value
}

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
