import katex from 'katex'
import 'katex/dist/katex.min.css'

const options = {
  // nothing in a formula may grow over the page
  maxSize: 40,
  strict: 'ignore',
  errorColor: 'inherit',
} as const

/** Draws a formula. A display formula that can't be drawn stays text and tells why. */
export function drawFormula(place: HTMLElement, tex: string): void {
  const displayMode = place.dataset.formula === 'display'
  place.classList.remove('formula-error')
  try {
    place.innerHTML = katex.renderToString(tex, { ...options, displayMode, throwOnError: displayMode })
  } catch (error) {
    place.textContent = tex
    place.classList.add('formula-error')
    place.title = error instanceof Error ? error.message : String(error)
  }
}
