/** Properties of texts as styles of elements. */
import { fontStack } from '../office/fonts'
import { descend, type XmlNode } from '../office/xml'
import { attributeOf, isSet, type Properties, twips } from './properties'
import type { WordFile } from './wordFile'

/**
 * Turns Word's formatting nodes into CSS values that `dress` can put on an element. Letters and
 * paragraphs each get a look of their own, and both rest on the same helpers for colours, shades,
 * lines and sizes. An undefined entry is skipped by `dress`, so the element keeps what it has or
 * inherits, while a written value such as "none" overrides it.
 */
export type ElementLook = Partial<Record<string, string>>

const COLOR = /^[\da-f]{6}$/i
/**
 * Names that CSS lacks or shows in another tone; the others only need lower case, as darkBlue
 * becomes darkblue.
 */
const HIGHLIGHTS: Record<string, string> = {
  darkYellow: '#808000',
  lightGray: '#c0c0c0',
  darkGray: '#808080',
}

/**
 * Anything but six hex digits, such as "auto" or a missing attribute, gives undefined, so callers
 * choose their own fallback.
 */
const colorOf = (node: XmlNode | undefined, name = 'val'): string | undefined => {
  const value = attributeOf(node, name) ?? ''
  return COLOR.test(value) ? `#${value}` : undefined
}

/** Patterns become the mixture that one sees from afar. */
export function shadeOf(node: XmlNode | undefined): string | undefined {
  const fill = colorOf(node, 'fill')
  // pct25 in black on white becomes a quarter black; patterns without a percentage show just their
  // fill.
  const percent = /^pct(\d+)$/.exec(attributeOf(node) ?? '')?.[1]
  if (attributeOf(node) === 'solid') return colorOf(node, 'color') ?? '#000000'
  return percent ? `color-mix(in srgb, ${colorOf(node, 'color') ?? '#000000'} ${percent}%, ${fill ?? '#ffffff'})` : fill
}

const LINES: Record<string, string> = {
  double: 'double',
  dotted: 'dotted',
  dashed: 'dashed',
  dashSmallGap: 'dashed',
  dotDash: 'dashed',
  wave: 'solid',
}

export function lineOf(node: XmlNode | undefined): string | undefined {
  const kind = attributeOf(node)
  if (!kind) return undefined
  // Differs from undefined: an explicit "none" takes away a line that the element would otherwise
  // have.
  if (kind === 'nil' || kind === 'none') return 'none'
  const style = LINES[kind] ?? 'solid'
  // Eighths of a point to pixels: 12 gives 2px. A missing or zero size counts as 4, which is
  // raised to 1px; a double line needs 3px to show two strokes and a gap.
  const width = Math.max(style === 'double' ? 3 : 1, (Number(attributeOf(node, 'sz')) || 4) / 6)
  return `${width}px ${style} ${colorOf(node, 'color') ?? '#000000'}`
}

/** In pixels. */
export const sizeOf = (letters: Properties): number => (Number(attributeOf(letters.sz)) || 20) / 1.5

export function lettersLook(letters: Properties, { fonts }: Pick<WordFile, 'fonts'>): ElementLook {
  // The theme's font is asked first, which works because `withProperties` drops the theme
  // attribute once a later style names a font.
  const font = (name: string): string | undefined =>
    fonts[attributeOf(letters.rFonts, `${name}Theme`) ?? ''] || attributeOf(letters.rFonts, name)
  const underline = attributeOf(letters.u) ?? 'none'
  const isStruck = isSet(letters.strike) || isSet(letters.dstrike)
  const raise = attributeOf(letters.vertAlign)
  const highlight = attributeOf(letters.highlight)
  const size = sizeOf(letters)
  // Half points, so 6 raises by 4px. Without a position this is NaN, which is falsy and sets no
  // shift; superscript and subscript go first.
  const place = Number(attributeOf(letters.position)) / 1.5
  const emphasis = attributeOf(letters.em) ?? 'none'
  return {
    fontFamily: fontStack([font('ascii'), font('eastAsia')]),
    fontSize: `${/^su[bp]/.test(raise ?? '') ? size * 0.65 : size}px`,
    fontWeight: isSet(letters.b) ? '700' : '400',
    fontStyle: isSet(letters.i) ? 'italic' : undefined,
    color: colorOf(letters.color),
    textDecoration:
      [
        underline !== 'none' && `underline${underline === 'double' ? ' double' : underline === 'wave' ? ' wavy' : ''}`,
        isStruck && 'line-through',
      ]
        .filter(Boolean)
        .join(' ') || undefined,
    backgroundColor:
      highlight && highlight !== 'none' ? (HIGHLIGHTS[highlight] ?? highlight.toLowerCase()) : shadeOf(letters.shd),
    verticalAlign: raise === 'superscript' ? 'super' : raise === 'subscript' ? 'sub' : place ? `${place}px` : undefined,
    letterSpacing: letters.spacing && `${twips(letters.spacing, 'val') ?? 0}px`,
    textTransform: isSet(letters.caps) ? 'uppercase' : undefined,
    fontVariant: isSet(letters.smallCaps) ? 'small-caps' : undefined,
    border: lineOf(letters.bdr),
    textEmphasis: emphasis === 'none' ? undefined : emphasis === 'circle' ? 'open circle' : 'dot',
    textEmphasisPosition: emphasis === 'none' ? undefined : 'under right',
  }
}

/**
 * "left" is absent on purpose of the lookup: it gives undefined and sets no alignment.
 */
const ALIGNS: Record<string, string> = {
  center: 'center',
  right: 'end',
  end: 'end',
  both: 'justify',
  distribute: 'justify',
}

/** Lines as high as their letters need them. */
const NATURAL = 1.2

/**
 * A missing attribute means off here, unlike in `isSet`, where a node without a value is on.
 */
const isAutomatic = (spacing: XmlNode | undefined, side: 'before' | 'after'): boolean =>
  /^(1|true|on)$/.test(attributeOf(spacing, `${side}Autospacing`) ?? '')

/** Room as on web pages: the larger one of two holds, and between the entries of a list there is none. */
export const hasAutomaticRoom = ({ spacing }: Properties): boolean =>
  isAutomatic(spacing, 'before') && isAutomatic(spacing, 'after')

export function paragraphLook(paragraph: Properties, letters: Properties, linePitch?: number): ElementLook {
  const { ind, spacing, jc, pBdr, shd } = paragraph
  const size = sizeOf(letters)
  // Hundredths of a letter: 200 at 16px gives 32px. Zero or missing gives undefined, so that the
  // measure in twips is used instead.
  const byLetters = (name: string): number | undefined => {
    const count = Number(attributeOf(ind, name))
    return count ? (count / 100) * size : undefined
  }
  const hanging = byLetters('hangingChars') ?? twips(ind, 'hanging')
  // A hanging indent wins over a first-line one and pulls the line back: 420 twips become -28px.
  const first = hanging ? -hanging : (byLetters('firstLineChars') ?? twips(ind, 'firstLine') ?? 0)
  const [left, right] = [
    byLetters('leftChars') ?? twips(ind, 'left', 'start') ?? 0,
    byLetters('rightChars') ?? twips(ind, 'right', 'end') ?? 0,
  ]
  const around = (side: 'before' | 'after'): number => {
    if (isAutomatic(spacing, side)) return 18
    const lines = Number(attributeOf(spacing, `${side}Lines`))
    // Hundredths of a line: 50 is half the grid's pitch, or without a grid 9.6px for letters of
    // 16px. Zero falls back to twips.
    return lines ? (lines / 100) * (linePitch ?? size * NATURAL) : (twips(spacing, side) ?? 0)
  }
  const border = (side: string): string | undefined => lineOf(descend(pBdr, side))
  return {
    textAlign: ALIGNS[attributeOf(jc) ?? ''],
    textAlignLast: attributeOf(jc) === 'distribute' ? 'justify' : undefined,
    marginLeft: `${left}px`,
    marginRight: `${right}px`,
    textIndent: `${first}px`,
    marginTop: `${around('before')}px`,
    marginBottom: `${around('after')}px`,
    lineHeight: lineHeight(spacing, size, !paragraph.snapToGrid || isSet(paragraph.snapToGrid) ? linePitch : undefined),
    background: shadeOf(shd),
    borderTop: border('top'),
    borderBottom: border('bottom'),
    borderLeft: border('left'),
    borderRight: border('right'),
  }
}

/**
 * The pitch is undefined where there is no grid or the paragraph opts out of it.
 */
function lineHeight(spacing: XmlNode | undefined, size: number, pitch?: number): string {
  // Already in pixels, so a single line of 240 is 16; with "auto", 360 becomes 24 and then a
  // factor of 1.5.
  const line = twips(spacing, 'line')
  const rule = attributeOf(spacing, 'lineRule') ?? 'auto'
  if (line !== undefined && rule === 'exact') return `${line}px`
  // "auto" counts in parts of a single line
  const factor = line !== undefined && rule === 'auto' ? line / 16 : 1
  const natural = size * NATURAL
  // On a grid, a line takes whole pitches. The 0.05 forgives a slight excess: 19.2px on a pitch of
  // 19 stays one row instead of jumping to 38px.
  const height = (pitch ? Math.ceil(natural / pitch - 0.05) * pitch : natural) * factor
  return `${line !== undefined && rule === 'atLeast' ? Math.max(line, height) : height}px`
}
