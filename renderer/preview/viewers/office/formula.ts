/** Formulas of office files as MathML, which browsers draw. */
import { childrenOf, descend, type XmlNode } from './xml'

/**
 * Elements must be made in this namespace: by plain createElement they would be unknown HTML
 * elements, and browsers wouldn't lay them out as mathematics.
 */
const SPACE = 'http://www.w3.org/1998/Math/MathML'

function element(name: string, ...children: (Node | string)[]): Element {
  const made = document.createElementNS(SPACE, name)
  made.append(...children)
  return made
}
/**
 * Always gives exactly one element, an empty one where the node is missing. Fractions, scripts and
 * roots tell their parts by position, so a part left out would shift the others.
 */
const row = (node: XmlNode | undefined): Element => element('mrow', ...(node?.children ?? []).flatMap(convert))
/**
 * Undefined if the element or its attribute is missing, so that callers can put their default
 * behind "??". An empty value is kept and doesn't become the default.
 */
const value = (node: XmlNode | undefined, ...path: string[]): string | undefined => {
  const { attributes = {} } = descend(node, ...path) ?? {}
  return attributes['m:val'] ?? attributes.val
}
const operator = (sign: string): Element => element('mo', sign)

/** Letters, figures and signs stand apart in MathML. */
const split = (text: string): Element[] =>
  (text.match(/[\d.]+|[a-z]+|[\u4e00-\u9fff]+|\s+|[^]/gi) ?? []).map((part) =>
    /^[\d.]+$/.test(part)
      ? element('mn', part)
      : /^\s+$/.test(part)
        ? element('mspace')
        : /^[\p{L}]+$/u.test(part)
          ? element(part.length > 1 ? 'mtext' : 'mi', part)
          : operator(part),
  )

const CONVERT: Record<string, (node: XmlNode) => Element> = {
  f: (node) => element('mfrac', row(descend(node, 'num')), row(descend(node, 'den'))),
  sSup: (node) => element('msup', row(descend(node, 'e')), row(descend(node, 'sup'))),
  sSub: (node) => element('msub', row(descend(node, 'e')), row(descend(node, 'sub'))),
  sSubSup: (node) => element('msubsup', row(descend(node, 'e')), row(descend(node, 'sub')), row(descend(node, 'sup'))),
  // What follows "mprescripts" stands before the base, in pairs of lower and upper: the order
  // matters.
  sPre: (node) =>
    element(
      'mmultiscripts',
      row(descend(node, 'e')),
      element('mprescripts'),
      row(descend(node, 'sub')),
      row(descend(node, 'sup')),
    ),
  // A degree that is there but has no children still makes a square root. "mroot" wants the base
  // first, then the degree.
  rad: (node) => {
    const degree = descend(node, 'deg')
    return degree?.children.length
      ? element('mroot', row(descend(node, 'e')), row(degree))
      : element('msqrt', row(descend(node, 'e')))
  },
  d: (node) => {
    const [open, close] = [value(node, 'dPr', 'begChr') ?? '(', value(node, 'dPr', 'endChr') ?? ')']
    const separator = value(node, 'dPr', 'sepChr') ?? '|'
    // Separators stand only between the parts: two parts a and b without properties become
    // "(a|b)".
    const parts = childrenOf(node, 'e').flatMap((part, index) =>
      index > 0 ? [operator(separator), row(part)] : [row(part)],
    )
    return element('mrow', operator(open), ...parts, operator(close))
  },
  nary: (node) => {
    const sign = value(node, 'naryPr', 'chr') ?? '∫'
    // Without a stated place, limits stand beside an integral but above and below any other sign,
    // such as "∑".
    const isBeside = value(node, 'naryPr', 'limLoc') === 'subSup' || (sign === '∫' && !value(node, 'naryPr', 'limLoc'))
    const limits = element(
      isBeside ? 'msubsup' : 'munderover',
      operator(sign),
      row(descend(node, 'sub')),
      row(descend(node, 'sup')),
    )
    return element('mrow', limits, row(descend(node, 'e')))
  },
  func: (node) => element('mrow', row(descend(node, 'fName')), element('mspace'), row(descend(node, 'e'))),
  limLow: (node) => element('munder', row(descend(node, 'e')), row(descend(node, 'lim'))),
  limUpp: (node) => element('mover', row(descend(node, 'e')), row(descend(node, 'lim'))),
  acc: (node) => element('mover', row(descend(node, 'e')), operator(value(node, 'accPr', 'chr') ?? '^')),
  // Only "top" puts the line above; without a position it goes below.
  bar: (node) =>
    element(value(node, 'barPr', 'pos') === 'top' ? 'mover' : 'munder', row(descend(node, 'e')), operator('‾')),
  groupChr: (node) => element('munder', row(descend(node, 'e')), operator(value(node, 'groupChrPr', 'chr') ?? '⏟')),
  m: (node) =>
    element(
      'mtable',
      ...childrenOf(node, 'mr').map((line) =>
        element('mtr', ...childrenOf(line, 'e').map((cell) => element('mtd', row(cell)))),
      ),
    ),
  eqArr: (node) => element('mtable', ...childrenOf(node, 'e').map((line) => element('mtr', element('mtd', row(line))))),
}

/**
 * Elements without an entry in the table dissolve into what their children give, so their content
 * isn't lost. Properties, whose names end in "Pr", give nothing. Text counts only within the "t"
 * of a run: "2x+1" becomes a number, a letter, a sign and a number.
 */
function convert(node: XmlNode): Element[] {
  if (node.name === 'r') return childrenOf(node, 't').flatMap(({ text }) => split(text))
  const made = CONVERT[node.name]?.(node)
  if (made) return [made]
  return node.name.endsWith('Pr') ? [] : node.children.flatMap(convert)
}

/**
 * Converts only the children: the node itself is taken as the formula's wrapper, whatever its
 * name.
 */
export function buildFormula(node: XmlNode, isAlone = false): Element {
  const formula = element('math', ...node.children.flatMap(convert))
  if (isAlone) formula.setAttribute('display', 'block')
  return formula
}
