import highlighter from 'highlight.js/lib/common'

export const isKnownLanguage = (word: string): boolean => word !== '' && highlighter.getLanguage(word) !== undefined

/** Languages that a block without a language word is tried for; each try costs as much as colouring. */
const CANDIDATES = 'python javascript typescript java cpp csharp go rust php sql bash json xml css yaml'.split(' ')
const SAMPLE = 600
/** Prose and drawings made of characters reach less. */
const LEAST_RELEVANCE = 6

function detect(code: string): string | undefined {
  const { language, relevance } = highlighter.highlightAuto(code.slice(0, SAMPLE), CANDIDATES)
  return relevance >= LEAST_RELEVANCE ? language : undefined
}

/** The code as HTML with its colours. Answers undefined for a text that isn't code of a known language. */
export function colourCode(code: string, language: string): string | undefined {
  const known = language || detect(code)
  return known && highlighter.highlight(code, { language: known, ignoreIllegals: true }).value
}
