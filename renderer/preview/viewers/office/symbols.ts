import { codePoint } from 'dingbat-to-unicode'

/**
 * Signs that older fonts keep in places of their own. The library knows all of them, but some as letters that are in no
 * usual font: these tables go first.
 */
const SYMBOL: Record<number, string> = { 0xb7: '•', 0xa8: '♦', 0xa7: '♣', 0xae: '→', 0xde: '⇒', 0x2d: '−', 0xd7: '·' }
const WINGDINGS: Record<number, string> = {
  0x28: '☎',
  0x2a: '✉',
  0x6c: '●',
  0x6e: '■',
  0x6f: '□',
  0x70: '□',
  0x71: '❑',
  0x72: '❒',
  0x75: '◆',
  0x76: '❖',
  0x77: '⬥',
  0x9f: '•',
  0xa1: '○',
  0xa7: '▪',
  0xa8: '◻',
  0xb2: '✧',
  0xd8: '➢',
  0xdf: '←',
  0xe0: '→',
  0xe1: '↑',
  0xe2: '↓',
  0xe8: '➔',
  0xf0: '⇨',
  0xfb: '✗',
  0xfc: '✓',
  0xfd: '☒',
  0xfe: '☑',
}
/** Boxes of forms, above all. */
const WINGDINGS_2: Record<number, string> = {
  0x4f: '✗',
  0x50: '✓',
  0x51: '☒',
  0x52: '☑',
  0x53: '☒',
  0x54: '☒',
  0x97: '●',
  0xa2: '■',
  0xa3: '□',
}

const isSymbolFont = (font: string): boolean => /^(symbol|wingdings|webdings|marlett)/i.test(font)

function signIn(font: string, place: number): string | undefined {
  const [name] = /^(symbol|webdings|wingdings( [23])?)/i.exec(font) ?? []
  if (!name) return { ...SYMBOL, ...WINGDINGS }[place]
  const usual = { symbol: SYMBOL, wingdings: WINGDINGS, 'wingdings 2': WINGDINGS_2 }[name.toLowerCase()]
  return usual?.[place] ?? codePoint(name, place)?.string
}

/** What a bullet looks like. @param font of the file, which few computers have */
export function drawableBullet(text: string, font = ''): string {
  const code = text.codePointAt(0) ?? 0
  const isPrivate = code >= 0xf000 && code <= 0xf0ff
  // such fonts lack all further letters, which come from another one
  if (!isPrivate && (code > 0xff || !isSymbolFont(font))) return text
  return signIn(font, code & 0xff) ?? (code > 0x7e ? '•' : text)
}

/**
 * What a text looks like in which such signs may stand. Words that were typed after an arrow still name its font,
 * so that only letters change that no such word has.
 */
export function drawableText(text: string, font = ''): string {
  // forms tick their boxes with single letters
  const isBox = /^wingdings 2/i.test(font) && text.trim().length === 1
  const signs = isBox ? /[!-~¢£\uf020-\uf0ff]/g : isSymbolFont(font) ? /[\uf020-\uf0ffØàèðûüýþ]/g : /[\uf020-\uf0ff]/g
  return text.replaceAll(signs, (sign) => drawableBullet(sign, font))
}
