/** Programs that write slides often name a style of tables that each office knows, and don't describe it. */
import { readXml, type XmlNode } from '../office/xml'

/** The usual style in the colours of the theme. */
const COLORED: Record<string, string> = {
  '{073A0DAA-6AF3-43AB-8588-CEC1D06C72B9}': 'dk1',
  '{5C22544A-7EE6-4342-B048-85BDC9FD1C3A}': 'accent1',
  '{21E4AEA4-8DFA-4A89-87EB-49C32662AFE0}': 'accent2',
  '{F5AB1C69-6EDB-4FF4-983F-18BD219EF322}': 'accent3',
  '{00A15C55-8517-42AA-B614-E9B94910E393}': 'accent4',
  '{7DF18680-E054-41AD-8BC1-D1AEF772440D}': 'accent5',
  '{93296810-A885-4BE3-A3E7-6D5BEEA58F35}': 'accent6',
}
const LINES_ONLY = '{5940675A-B579-460E-94D1-54222C63F5DA}'

/**
 * Elements are written without namespace prefixes, as the readers look for plain names. The tint
 * counts in thousandths of a percent: 0.2 becomes 20000.
 */
const color = (name: string, tint = 1): string =>
  `<solidFill><schemeClr val="${name}"><tint val="${tint * 100_000}"/></schemeClr></solidFill>`
const lines = (name: string): string =>
  ['left', 'right', 'top', 'bottom', 'insideH', 'insideV']
    .map((side) => `<${side}><ln w="12700">${color(name)}</ln></${side}>`)
    .join('')

/**
 * The table as a whole gets a tint of 0.2 with letters in dk1, its bands 0.4, and the first and
 * last rows and columns the full colour with bold letters in lt1. The lines between cells are in
 * lt1, too.
 */
function coloredStyle(name: string): string {
  const part = (part: string, tint: number): string =>
    `<${part}><tcStyle><fill>${color(name, tint)}</fill></tcStyle></${part}>`
  const strong = ['firstRow', 'lastRow', 'firstCol', 'lastCol'].map(
    (part) =>
      `<${part}><tcTxStyle b="on"><schemeClr val="lt1"/></tcTxStyle><tcStyle><fill>${color(name)}</fill></tcStyle></${part}>`,
  )
  return `<style><wholeTbl><tcTxStyle><schemeClr val="dk1"/></tcTxStyle><tcStyle><tcBdr>${lines('lt1')}</tcBdr>
    <fill>${color(name, 0.2)}</fill></tcStyle></wholeTbl>${part('band1H', 0.4)}${part('band1V', 0.4)}${strong.join('')}</style>`
}

/**
 * The id is compared as written, with braces and capitals. A missing or unknown one gives
 * undefined; the style of lines alone sets no fill and so is built apart from the coloured ones.
 */
export function knownTableStyle(id: string | undefined): XmlNode | undefined {
  if (id === LINES_ONLY)
    return readXml(`<style><wholeTbl><tcStyle><tcBdr>${lines('tx1')}</tcBdr></tcStyle></wholeTbl></style>`)
  const name = COLORED[id ?? '']
  return name ? readXml(coloredStyle(name)) : undefined
}
