import katex from 'katex'
import { localeConfig } from '../../shell/texts'
import { persistedLocale } from '../../shell/texts/locale'
import { isNestedTooDeep } from './htmlTags'
import 'katex/contrib/mhchem' // "\ce{2H2 + O2 -> 2H2O}"
import 'katex/dist/katex.min.css'

const options = {
  // nothing in a formula may grow over the page
  maxSize: 40,
  strict: 'ignore',
  errorColor: 'inherit',
} as const

/** Characters of HTML: a matrix of 15 rows and columns, or a derivation of 30 lines. */
const LARGEST = 250_000

const MARKS = /^(?:\$\$([^]*)\$\$|\$([^]*)\$|\\\(([^]*)\\\)|\\\[([^]*)\\\])$/

/** In TeX "%" begins a comment, which would hide the rest of its line. */
const withPercents = (tex: string): string => tex.replace(/\\[^]|%/g, (found) => (found === '%' ? '\\%' : found))

/**
 * Draws a formula, and keeps its source in `data-tex`. One that can't be drawn stays text, as it came, and tells why.
 * @param formula with its marks or without them
 */
export function drawFormula(place: HTMLElement, formula: string): void {
  const displayMode = place.dataset.formula === 'display'
  const tex = MARKS.exec(formula)?.slice(1).find(Boolean) ?? formula
  place.dataset.tex = tex
  place.classList.remove('formula-error')
  place.removeAttribute('title')
  try {
    const html = katex.renderToString(withPercents(tex), { ...options, displayMode })
    if (html.length > LARGEST || isNestedTooDeep(html))
      throw new RangeError(localeConfig[persistedLocale].formulaTooLarge)
    place.innerHTML = html
  } catch (error) {
    place.textContent = formula
    place.classList.add('formula-error')
    place.title = error instanceof Error ? error.message : String(error)
  }
}
