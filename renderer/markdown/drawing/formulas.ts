import katex from 'katex'
import { localeConfig } from '../../shell/texts'
import { persistedLocale } from '../../shell/texts/locale'
import { isNestedTooDeep } from './htmlTags'
import 'katex/dist/katex.min.css'

const options = {
  // nothing in a formula may grow over the page
  maxSize: 40,
  strict: 'ignore',
  errorColor: 'inherit',
} as const

/** Characters of HTML: a matrix of 15 rows and columns, or a derivation of 30 lines. */
const LARGEST = 250_000

/** Draws a formula. A display formula that can't be drawn stays text and tells why. */
export function drawFormula(place: HTMLElement, tex: string): void {
  const displayMode = place.dataset.formula === 'display'
  place.classList.remove('formula-error')
  try {
    const html = katex.renderToString(tex, { ...options, displayMode, throwOnError: displayMode })
    if (html.length > LARGEST || isNestedTooDeep(html))
      throw new RangeError(localeConfig[persistedLocale].formulaTooLarge)
    place.innerHTML = html
  } catch (error) {
    place.textContent = tex
    place.classList.add('formula-error')
    place.title = error instanceof Error ? error.message : String(error)
  }
}
