/** Texts of slides. What a text doesn't say itself, it takes from the layout, the master and the presentation. */
import { readColor } from '../office/colors'
import { endOfPiece } from '../endOfPiece'
import { countIn } from '../office/counting'
import { pixels } from '../office/fills'
import { fontStack } from '../office/fonts'
import { drawableBullet, drawableText } from '../office/symbols'
import { childrenOf, descend, findAll, type XmlNode } from '../office/xml'
import type { Steps } from '../office/Turn'
import type { SlideSurroundings } from './deck'

export interface TextRun {
  text: string
  size: number
  color?: string
  font?: string
  isBold: boolean
  isItalic: boolean
  decoration?: string
  /** 1 above, -1 below the line. */
  shift: number
  spacing?: number
  /** Behind the letters. */
  highlight?: string
  isInCapitals: boolean
  link?: string
  /** Drawn in place of the text, which is the same as plain letters. It may have a line of its own. */
  formula?: { content: XmlNode; isAlone: boolean }
}

export interface Paragraph {
  runs: TextRun[]
  align?: 'left' | 'center' | 'right' | 'justify'
  /** Each line is as wide as the text, the last one, too. */
  isSpread: boolean
  /** In pixels, from one to the next. */
  tabs: number
  /** In pixels; `indent` is that of the first line. */
  margin: number
  indent: number
  /**
   * Undefined where the paragraph has no visible text, even if its level has a bullet.
   */
  bullet?: { text: string; color?: string; size: number }
  /** As a share of the letters' size, or in pixels as "20px". */
  lineHeight: number | string
  before: number
  after: number
  /** Of an empty line. */
  size: number
}

export interface SlideText {
  paragraphs: Paragraph[]
  anchor: 'start' | 'center' | 'end'
  insets: [top: number, right: number, bottom: number, left: number]
  wraps: boolean
  isUpright: boolean
  /** Of an upright text: all its letters lie on their side, not the Western ones alone. */
  isSideways: boolean
  /** In degrees, within its shape. */
  turn: number
  columns: number
}

export interface TextStyles {
  /** Elements with paragraph properties for nine levels, the nearest first. */
  levels: (XmlNode | undefined)[]
  /** Properties of the whole text, the nearest first. */
  bodies: (XmlNode | undefined)[]
  color?: string
}

/** Browsers take long to break a longer piece of text into lines. */
const LONGEST_RUN = 1000

/** How far the numbers of a level have come. Another kind of number begins anew. */
interface Counted {
  /**
   * The type and the start together, such as "arabicParenR 3", so a change of either begins a new
   * list.
   */
  kind: string
  count: number
}

const ALIGNS = { l: 'left', ctr: 'center', r: 'right', just: 'justify', dist: 'justify' } as const
const ANCHORS = { t: 'start', ctr: 'center', b: 'end' } as const
/**
 * Pixels in a point: 96 to the inch against 72.
 */
const POINT = 4 / 3
const INCH = 96

/**
 * Asks the nodes in order and takes the first answer. Only undefined is passed over: a "0" or an
 * empty string counts as an answer and hides what the later nodes say.
 */
const first = <Value>(
  nodes: (XmlNode | undefined)[],
  read: (node: XmlNode) => Value | undefined,
): Value | undefined => {
  for (const node of nodes) {
    const value = node && read(node)
    if (value !== undefined) return value
  }
  return undefined
}
const attribute = (nodes: (XmlNode | undefined)[], name: string): string | undefined =>
  first(nodes, ({ attributes }) => attributes[name])

/** "+mn-ea" and the like name a font of the theme. */
const fontOf = (name: string | undefined, { fonts }: SlideSurroundings): string | undefined =>
  name?.startsWith('+') ? fonts[name.slice(1)] : name

/**
 * Reads paragraph by paragraph and yields before each part, so long texts can be read in turns.
 * Every property is looked up along a chain from the nearest node to the farthest: the paragraph
 * or run, the list style of this body, then `styles`. Gives undefined if no paragraph has a run.
 */
export function* readText(
  body: XmlNode | undefined,
  styles: TextStyles,
  around: SlideSurroundings,
): Steps<SlideText | undefined> {
  const own = descend(body, 'bodyPr')
  const bodies = [own, ...styles.bodies]
  const fit = descend(own, 'normAutofit')?.attributes
  // The shrinking to fit is taken from the body itself, never from `styles`. A `fontScale` of
  // 62500 gives 0.625, so letters of 24 pixels become 15.
  const scale = Number(fit?.fontScale ?? 100_000) / 100_000
  const lessSpace = Number(fit?.lnSpcReduction ?? 0) / 100_000
  // Shared by all paragraphs of this text and changed by `readBullet`, so they have to be read in
  // their order. The index is the level.
  const counts: (Counted | undefined)[] = []
  const paragraphs: Paragraph[] = []
  for (const paragraph of childrenOf(body, 'p')) {
    const properties = descend(paragraph, 'pPr')
    const level = Number(properties?.attributes.lvl) || 0
    // Levels count from 0 in `lvl` but from 1 in the names of the lists: `lvl="1"` reads
    // `lvl2pPr`.
    const levels = [descend(body, 'lstStyle'), ...styles.levels].map((list) => descend(list, `lvl${level + 1}pPr`))
    const chain = [properties, ...levels]
    const letters = levels.map((node) => descend(node, 'defRPr'))

    const runs: TextRun[] = []
    // Of alternatives only the `Choice` is read, and its children take the place of the wrapper.
    // Formulas in it are thus found like other parts.
    const parts = paragraph.children.flatMap((one) =>
      one.name === 'AlternateContent' ? (descend(one, 'Choice')?.children ?? []) : [one],
    )
    for (const run of parts) {
      yield
      if (run.name === 'm') {
        for (const content of findAll(run, 'oMath')) {
          const text = findAll(content, 't').map((one) => one.text)
          // A formula has no letters' properties at its top, so the first ones inside it that name
          // a size stand for the whole.
          const own = findAll(content, 'rPr').find(({ attributes }) => attributes.sz)
          const look = readLetters([own, ...letters], styles, around, scale)
          const isAlone = descend(run, 'oMathPara') !== undefined
          runs.push({ ...look, text: text.join(''), formula: { content, isAlone } })
        }
      }
      if (!['r', 'fld', 'br'].includes(run.name)) continue
      const isNumber = run.attributes.type === 'slidenum'
      const written = drawableText(descend(run, 't')?.text ?? '', symbolFontOf(descend(run, 'rPr')))
      // The number of the slide is put in afresh, whatever text the field has stored.
      const text = run.name === 'br' ? '\n' : isNumber ? String(around.slideNumber) : written
      const look = readLetters([descend(run, 'rPr'), ...letters], styles, around, scale)
      let at = 0
      // The body runs once even for an empty text, so an empty run still leaves its look behind.
      // `endOfPiece` has to go beyond `at`, or a longer text would never end.
      do {
        const end = endOfPiece(text, at, LONGEST_RUN)
        runs.push({ ...look, text: text.slice(at, end) })
        at = end
      } while (at < text.length)
    }
    // An empty line has no run to give it a height, so the properties of the paragraph's end do.
    // Spaces given as a share are measured by this size, too.
    const size = readLetters([descend(paragraph, 'endParaRPr'), ...letters], styles, around, scale).size
    const space = (name: string): number => {
      const given = first(chain, (node) => descend(node, name))
      const points = descend(given, 'spcPts')?.attributes.val
      // Points come in hundredths: 600 are 6 points, or 8 pixels before scaling. A "0" is a
      // non-empty string and counts as given.
      return points ? (Number(points) / 100) * POINT * scale : (percentOf(given) ?? 0) * size
    }
    const line = first(chain, (node) => descend(node, 'lnSpc'))
    const exact = descend(line, 'spcPts')?.attributes.val
    // Formulas count by their plain letters. Where this is true there is at least one run, which
    // is why `runs[0]` can be used for the bullet below.
    const hasText = runs.some(({ text }) => text.trim())
    paragraphs.push({
      runs,
      align: ALIGNS[attribute(chain, 'algn') as keyof typeof ALIGNS],
      isSpread: attribute(chain, 'algn') === 'dist',
      tabs: pixels(first(chain, (node) => descend(node, 'tabLst', 'tab'))?.attributes.pos) || INCH,
      margin: pixels(attribute(chain, 'marL')),
      indent: pixels(attribute(chain, 'indent')),
      bullet: hasText ? readBullet(chain, level, counts, runs[0]!, around) : undefined,
      lineHeight: exact
        ? `${(Number(exact) / 100) * POINT}px`
        : 1.2 * Math.max(0.5, (percentOf(line) ?? 1) - lessSpace),
      before: space('spcBef'),
      after: space('spcAft'),
      size,
    })
  }
  if (!paragraphs.some(({ runs }) => runs.length > 0)) return undefined
  // The usual insets are in the units of the file, 9525 to the pixel: 4.8 pixels above and below,
  // 9.6 at the sides.
  const inset = (name: string, usual: number): number => pixels(attribute(bodies, name) ?? usual)
  const direction = attribute(bodies, 'vert') ?? ''
  return {
    paragraphs,
    anchor: ANCHORS[attribute(bodies, 'anchor') as keyof typeof ANCHORS] ?? 'start',
    insets: [inset('tIns', 45_720), inset('rIns', 91_440), inset('bIns', 45_720), inset('lIns', 91_440)],
    wraps: attribute(bodies, 'wrap') !== 'none',
    isUpright: /^(eaVert|vert|wordArtVert|mongolianVert)/.test(direction),
    isSideways: /^vert(270)?$/.test(direction),
    turn: (Number(attribute(bodies, 'rot')) || 0) / 60_000 + (direction === 'vert270' ? 180 : 0),
    columns: Number(attribute(bodies, 'numCol')) || 1,
  }
}

const percentOf = (space: XmlNode | undefined): number | undefined => {
  // Shares are written in two ways: "90%" and "90000" both give 0.9.
  const percent = descend(space, 'spcPct')?.attributes.val
  return percent === undefined ? undefined : Number.parseFloat(percent) / (percent.endsWith('%') ? 100 : 100_000)
}

function readLetters(
  chain: (XmlNode | undefined)[],
  styles: TextStyles,
  around: SlideSurroundings,
  scale: number,
): Omit<TextRun, 'text'> {
  // Only the direction is kept: a baseline of 30000 gives 1, one of -25000 gives -1.
  const raised = Number(attribute(chain, 'baseline')) || 0
  const lines = [
    (attribute(chain, 'u') ?? 'none') !== 'none' && 'underline',
    (attribute(chain, 'strike') ?? 'noStrike') !== 'noStrike' && 'line-through',
  ].filter(Boolean)
  // A link is read from the run alone, the first of the chain, and never inherited.
  const link = descend(chain[0], 'hlinkClick')?.attributes['r:id']
  const fonts = ['latin', 'ea'].map((kind) =>
    fontOf(
      first(chain, (node) => descend(node, kind)?.attributes.typeface),
      around,
    ),
  )
  // The colour passed in `styles`, such as that of a table style, stands between the run's own
  // colour and the inherited ones. A link goes before them all and takes the theme's colour.
  const color = first(chain.slice(0, 1), (node) => colorOf(node, around)) ?? styles.color
  return {
    size: (Number(attribute(chain, 'sz') ?? 1800) / 100) * POINT * scale,
    color: link ? around.theme.hlink : (color ?? first(chain, (node) => colorOf(node, around))),
    font: fontStack(fonts),
    isBold: /^(1|true)$/.test(attribute(chain, 'b') ?? ''),
    isItalic: /^(1|true)$/.test(attribute(chain, 'i') ?? ''),
    decoration: lines.join(' ') || (link && 'underline') || undefined,
    shift: Math.sign(raised),
    spacing: (Number(attribute(chain, 'spc')) / 100) * POINT || undefined,
    highlight: first(chain, (node) => readColor(descend(node, 'highlight'), around.theme)),
    isInCapitals: attribute(chain, 'cap') === 'all',
    link: link && around.links.get(link),
  }
}

/** Hollow letters are drawn in the colour of their outline. */
function colorOf(node: XmlNode, { theme }: SlideSurroundings): string | undefined {
  // Hollow letters without an outline colour give "transparent" instead of undefined. Otherwise
  // the search would go on, and an inherited colour would fill them.
  const isHollow = descend(node, 'noFill') !== undefined
  const holder = isHollow ? descend(node, 'ln') : node
  const color = readColor(descend(holder, 'solidFill') ?? descend(holder, 'gradFill', 'gsLst', 'gs'), theme)
  return color ?? (isHollow ? 'transparent' : undefined)
}

/** Signs stand in a font of their own, or in that of the letters. */
const symbolFontOf = (letters: XmlNode | undefined): string | undefined =>
  (descend(letters, 'sym') ?? descend(letters, 'latin'))?.attributes.typeface

function readBullet(
  chain: (XmlNode | undefined)[],
  level: number,
  counts: (Counted | undefined)[],
  { size, color }: TextRun,
  around: SlideSurroundings,
): Paragraph['bullet'] {
  // The nearest node that names any of the four decides, so a `buNone` in the paragraph switches
  // off the bullet of its layout.
  const kind = first(chain, (node) => childrenOf(node, 'buNone', 'buChar', 'buAutoNum', 'buBlip')[0])
  // Forgets the levels below this one. After "1." with "1." and "2." beneath it, the next "2."
  // starts the inner list at 1 again.
  counts.length = Math.min(counts.length, level + 1)
  // A paragraph with a sign or without a bullet ends the numbering of its level. Empty paragraphs
  // never get here and don't interrupt it.
  if (kind?.name !== 'buAutoNum') counts[level] = undefined
  if (!kind || kind.name === 'buNone') return undefined
  const share = Number(first(chain, (node) => descend(node, 'buSzPct')?.attributes.val) ?? 100_000) / 100_000
  const look = {
    color: first(chain, (node) => readColor(descend(node, 'buClr'), around.theme)) ?? color,
    size: size * (share || 1),
  }
  if (kind.name === 'buAutoNum') {
    const { type = '', startAt = '1' } = kind.attributes
    const before = counts[level]
    const counted = { kind: `${type} ${startAt}`, count: 0 }
    // Goes on only if the paragraph before on this level had the same kind. With `startAt` 3 the
    // first count of 1 is written as 1 + 3 - 1 = 3.
    if (before?.kind === counted.kind) counted.count = before.count
    counted.count++
    counts[level] = counted
    return { ...look, text: numbered(counted.count + (Number(startAt) || 1) - 1, type) }
  }
  // `buFontTx` stands for the font of the text and has no typeface. As the nearest one it
  // therefore hides an inherited `buFont`.
  const font = first(chain, (node) => childrenOf(node, 'buFont', 'buFontTx')[0])?.attributes.typeface
  return { ...look, text: kind.name === 'buBlip' ? '•' : drawableBullet(kind.attributes.char ?? '•', font) }
}

/**
 * Compared with the beginning of the type, whose end tells the punctuation. Types not listed, such
 * as arabicPeriod, are written as decimals.
 */
const FORMATS: [beginning: string, format: string][] = [
  ['alphaLc', 'lowerLetter'],
  ['alphaUc', 'upperLetter'],
  ['romanLc', 'lowerRoman'],
  ['romanUc', 'upperRoman'],
  ['ea1', 'chineseCounting'],
  ['circleNum', 'decimalEnclosedCircle'],
]

function numbered(number: number, type = ''): string {
  const [, format = 'decimal'] = FORMATS.find(([beginning]) => type.startsWith(beginning)) ?? []
  const written = countIn(format, number)
  if (type.endsWith('ParenBoth')) return `(${written})`
  if (type.endsWith('ParenR')) return `${written})`
  if (type.endsWith('Plain') || type.startsWith('circleNum')) return written
  return type.startsWith('ea1') ? `${written}、` : `${written}.`
}
