import { childrenOf, descend, type XmlNode } from './xml'

const SERIF = /宋|仿宋|楷|明|simsun|song|ming|kai|times|serif|roman|cambria|georgia|garamond|book antiqua|palatino/i
const SANS = /sans/i
const MONO = /mono|courier|consolas/i

type Kind = 'sans-serif' | 'serif' | 'monospace'
/** Without Chinese letters, one for each system. */
const LATIN: Record<Kind, string[]> = {
  'sans-serif': ['Arial', 'Liberation Sans', 'DejaVu Sans'],
  serif: ['Times New Roman', 'Liberation Serif', 'DejaVu Serif'],
  monospace: ['Courier New', 'Liberation Mono', 'DejaVu Sans Mono'],
}

const kindOf = (name: string): Kind =>
  MONO.test(name) ? 'monospace' : SERIF.test(name) && !SANS.test(name) ? 'serif' : 'sans-serif'

/**
 * The fonts that a file asks for, and what comes closest where they are missing.
 * @param names that of Latin letters first
 */
export function fontStack(names: readonly (string | undefined)[]): string | undefined {
  const known = [...new Set(names.filter((name): name is string => Boolean(name)))]
  if (known.length === 0) return undefined
  const last = kindOf(known.at(-1)!)
  // or the Chinese font would draw the Latin letters, too
  const fonts = known.flatMap((name) => [name, ...(kindOf(name) === last ? [] : LATIN[kindOf(name)])])
  return [...fonts.map((name) => JSON.stringify(name)), last].join()
}

interface ThemeFonts {
  latin: string
  chinese: string
}

/** The fonts of a theme, for titles and for texts. */
export function themeFonts(theme: XmlNode | undefined): { major: ThemeFonts; minor: ThemeFonts } {
  const read = (name: string): ThemeFonts => {
    const fonts = descend(theme, 'themeElements', 'fontScheme', name)
    const chinese = childrenOf(fonts, 'font').find(({ attributes }) => attributes.script === 'Hans')
    return {
      latin: descend(fonts, 'latin')?.attributes.typeface ?? '',
      chinese: descend(fonts, 'ea')?.attributes.typeface || (chinese?.attributes.typeface ?? ''),
    }
  }
  return { major: read('majorFont'), minor: read('minorFont') }
}
