/** Formulas of files come as drawings alone: their source is read from these. */
import type { MathMLToLaTeX } from 'mathml-to-latex'

let reader: typeof MathMLToLaTeX | undefined

/** To be called before something is copied: the clipboard waits for nobody. */
export async function loadFormulaReader(): Promise<void> {
  reader ??= (await import('mathml-to-latex')).MathMLToLaTeX
}

/** Signs above letters that the reader doesn't know there. */
const ACCENTS: Record<string, string> = {
  '\\overline': '\\overline',
  '\u0305': '\\overline',
  '\u20d7': '\\vec',
  '\u0302': '\\hat',
  '\u0303': '\\tilde',
  '\u0307': '\\dot',
}

/** With the marks around it. */
export function formulaSource(formula: Element): string {
  if (!reader) return formula.textContent
  const drawn = new XMLSerializer().serializeToString(formula)
  const source = reader
    // it takes degrees for a sign between two functions
    .convert(drawn.replaceAll('<mo>°</mo>', '<mtext>°</mtext>').replaceAll('\u200b', ''))
    .replace(/\\overset\{(\\overline|.)\}/gu, (found, sign: string) => ACCENTS[sign] ?? found)
    // and closes a brace that has no partner before the lines that it holds together
    .replace(/(\\left\\\{)(\\right\.) (\\begin\{matrix\}[^]*?\\end\{matrix\})/g, '$1$3$2')
  const marks = formula.getAttribute('display') === 'block' ? '$$' : '$'
  return marks + source + marks
}
