import { childrenOf, descend, type XmlNode } from './xml'

const SERIF = /宋|仿宋|楷|明|song|ming|kai|times|serif|roman|cambria|georgia|garamond|book antiqua|palatino/i
const SANS = /sans/i
const MONO = /mono|courier|consolas/i

/** The fonts that a file asks for, and what comes closest where they are missing. */
export function fontStack(names: readonly (string | undefined)[]): string | undefined {
  const known = [...new Set(names.filter((name): name is string => Boolean(name)))]
  if (known.length === 0) return undefined
  const isSerif = known.some((name) => SERIF.test(name) && !SANS.test(name))
  const kind = known.some((name) => MONO.test(name)) ? 'monospace' : isSerif ? 'serif' : 'sans-serif'
  return [...known.map((name) => JSON.stringify(name)), kind].join()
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
