/** Signs and formulas that older offices write as fields: `EQ \o\ac(○,1)` is ①, `EQ \f(1,4)` a quarter. */
import { buildFormula } from '../office/formula'
import type { XmlNode } from '../office/xml'
import { create } from './elements'

interface Form {
  name: string
  /** How it is drawn, such as `\up 11`. */
  options: string
  parts: Part[][]
}
type Part = string | Form

const SETTING = /\\\*\s*(?:"[^"]*"|[^\s\\]+)/g
/**
 * A form up to its bracket, a sign that stands for itself, or other text. None of a form's options can be read in two ways:
 * else a field without the bracket would take for ever.
 */
const TOKEN = /\\([a-z]) *((?:\\(?:[lrb]c\\?[^\w\\ -] *|[a-z]{2}[ \d-]*))*)\(|\\([^])|([^\\(),;]+|[^])/gi

export function readEquation(code: string): Part[] {
  const tokens = code.replaceAll(SETTING, '').trim().matchAll(TOKEN)
  const readParts = (isInside: boolean): Part[][] => {
    const parts: Part[][] = [[]]
    const separators: string[] = []
    let depth = 0
    for (let token = tokens.next(); !token.done; token = tokens.next()) {
      const [, name, options = '', literal, text = ''] = token.value
      if (name) parts.at(-1)!.push({ name: name.toLowerCase(), options, parts: readParts(true) })
      else if (isInside && depth === 0 && text === ')') break
      else if (isInside && depth === 0 && /^[,;]$/.test(text)) {
        separators.push(text)
        parts.push([])
      } else {
        depth += text === '(' ? 1 : text === ')' ? -1 : 0
        parts.at(-1)!.push(literal ?? text)
      }
    }
    if (!separators.includes(';')) return parts
    // where this one parts, a comma belongs to a figure
    return parts.reduce<Part[][]>((all, part, index) => {
      if (separators[index - 1] === ',') all.at(-1)!.push(',', ...part)
      else all.push(part)
      return all
    }, [])
  }
  return readParts(false)[0]!
}

const wordsOf = (parts: readonly Part[] = []): string =>
  parts.map((part) => (typeof part === 'string' ? part : part.parts.map(wordsOf).join(' ').trim())).join('')

const isRaised = ({ options }: Form): boolean => /\\up/i.test(options)
const isMoved = (part: Part): part is Form & { name: 's' } =>
  typeof part === 'object' && part.name === 's' && /\\(?:up|do)/i.test(part.options)

/** What is printed over one another: what stands in the line, and what above and below it. */
const layersOf = ({ parts }: Form): { inLine: Part[][]; moved: Form[] } => ({
  inLine: parts.filter((part) => !part.some(isMoved)),
  moved: parts.flat().filter(isMoved),
})

const node = (name: string, ...children: XmlNode[]): XmlNode => ({ name, attributes: {}, text: '', children })
const setting = (name: string, val: string): XmlNode => ({ ...node(name), attributes: { val } })
const group = (name: string, parts: readonly Part[] = []): XmlNode => node(name, ...parts.map(asFormula))

/** As newer files write them. */
const FORMULAS: Partial<Record<string, (form: Form) => XmlNode | undefined>> = {
  f: ({ parts: [above, below] }) => node('f', group('num', above), group('den', below)),
  r: ({ parts }) => node('rad', group('deg', parts.length > 1 ? parts[0] : []), group('e', parts.at(-1))),
  s: (form) => {
    if (!isMoved(form)) return undefined
    const [name, place] = isRaised(form) ? ['sSup', 'sup'] : ['sSub', 'sub']
    return node(name, node('e'), group(place, form.parts[0]))
  },
  o: (form) => {
    const { inLine, moved } = layersOf(form)
    if (inLine.length === 1 && moved.length > 0)
      return moved.reduce(
        (inner, one) => node(isRaised(one) ? 'limUpp' : 'limLow', node('e', inner), group('lim', one.parts[0])),
        group('e', inLine[0]),
      )
    const [above, below, more] = form.parts
    // nobody could read such figures on top of one another
    return !more && /^[\w+−-]+$/.test(wordsOf(above) + wordsOf(below))
      ? node('sSubSup', node('e'), node('sub', asText(below)), node('sup', asText(above)))
      : undefined
  },
  b: ({ options, parts }) => {
    const signOf = (side: string): string | undefined => new RegExp(`\\\\${side}c\\\\?(.)`, 'i').exec(options)?.[1]
    const [both, left, right] = ['b', 'l', 'r'].map(signOf)
    const open = both ?? left ?? (right ? '' : '(')
    const close = right ?? (left ? '' : ({ '(': ')', '[': ']', '{': '}', '<': '>' }[open] ?? open))
    return node('d', node('dPr', setting('begChr', open), setting('endChr', close)), group('e', parts[0]))
  },
  a: ({ options, parts }) => {
    const columns = Number(/\\co *(\d+)/i.exec(options)?.[1]) || 1
    const rows = Array.from({ length: Math.ceil(parts.length / columns) }, (_, row) =>
      parts.slice(row * columns, (row + 1) * columns),
    )
    return node('m', ...rows.map((row) => node('mr', ...row.map((part) => group('e', part)))))
  },
  // a line above is a mean value, others are frames
  x: ({ options, parts }) =>
    /^\\to *$/i.test(options) ? node('bar', node('barPr', setting('pos', 'top')), group('e', parts[0])) : undefined,
}

const asText = (parts?: readonly Part[]): XmlNode => node('r', { ...node('t'), text: wordsOf(parts) })
const asFormula = (part: Part): XmlNode =>
  (typeof part === 'object' ? FORMULAS[part.name]?.(part) : undefined) ?? asText([part])

const RINGED = new Map(
  [
    [0x24_60, 0x24_73],
    [0x24_b6, 0x24_ea],
    [0x32_51, 0x32_bf],
  ].flatMap(([first = 0, last = 0]) =>
    Array.from({ length: last - first + 1 }, (_, index) => {
      const sign = String.fromCodePoint(first + index)
      return [sign.normalize('NFKC'), sign] as const
    }),
  ),
)

function write(part: Part): Node | string {
  if (typeof part === 'string') return part
  if (isMoved(part)) {
    const place = create(isRaised(part) ? 'sup' : 'sub')
    place.append(...part.parts.flatMap((one) => one.map(write)))
    return place
  }
  if (part.name === 'o') {
    const { inLine, moved } = layersOf(part)
    const [first = '', second = ''] = inLine.map(wordsOf)
    if (/^[○◯〇]$/.test(first)) return RINGED.get(second) ?? first + second
    // how a Chinese letter is spoken
    if (/^\p{Script=Han}+$/u.test(first) && moved.length === 1 && isRaised(moved[0]!)) {
      const ruby = create('ruby')
      ruby.append(first, create('rt', '', wordsOf(moved)))
      return ruby
    }
  }
  const formula = FORMULAS[part.name]?.(part)
  return formula ? buildFormula(node('oMath', formula)) : wordsOf([part])
}

/** @param code what follows `EQ` */
export function buildEquation(code: string): HTMLElement {
  const place = create('span')
  place.append(...readEquation(code).map(write))
  return place
}
