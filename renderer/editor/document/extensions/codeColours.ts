/** Colours code, for the document and for its Word file. */
import { common, createLowlight } from 'lowlight'

const lowlight = createLowlight(common)
type Colours = ReturnType<typeof lowlight.highlight>['children']

/** Characters that can be coloured between two frames. */
const MOST = 20_000

export interface CodePiece {
  text: string
  /** The highlighter's class names, the outermost first. */
  names: readonly string[]
}

const piecesOf = (colours: Colours, names: readonly string[]): CodePiece[] =>
  colours.flatMap((part) => {
    if (part.type === 'text') return [{ text: part.value, names }]
    if (part.type !== 'element') return []
    return piecesOf(part.children, [...names, ...((part.properties.className as string[] | undefined) ?? [])])
  })

/** The code in the pieces that are coloured alike. No language is guessed: that holds up the page, and guesses wrongly. */
export const colourCode = (code: string, language: string): CodePiece[] =>
  code.length <= MOST && lowlight.registered(language)
    ? piecesOf(lowlight.highlight(language, code).children, [])
    : [{ text: code, names: [] }]

let hasAll = false

/** Whether `loadRareLanguages` may bring it. Diagrams are frequent, and have no grammar. */
export const isRareLanguage = (language: string): boolean =>
  !hasAll && language !== '' && language !== 'mermaid' && !lowlight.registered(language)

/** All at once, since only a grammar knows its short names. If they can't be had, their code stays plain. */
export async function loadRareLanguages(): Promise<void> {
  try {
    const { all } = await import('./allLanguages')
    for (const [name, grammar] of Object.entries(all)) if (!lowlight.registered(name)) lowlight.register(name, grammar)
    hasAll = true
  } catch (error) {
    console.warn('Code in rare languages stays without colours', error)
  }
}
