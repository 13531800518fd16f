import { readColor } from '../office/colors'
import { type Fill, type Line, pixels, readFill, readLine } from '../office/fills'
import { childrenOf, descend, type XmlNode } from '../office/xml'
import type { ShapeSource, SlideSurroundings } from './deck'
import { readText, type SlideText } from './readText'

type Side = 'top' | 'right' | 'bottom' | 'left'

interface SlideCell {
  text?: SlideText
  fill?: Fill
  lines: Partial<Record<Side, Line>>
  columns: number
  rows: number
  isBold: boolean
}

export interface SlideTable {
  /** In pixels. */
  widths: number[]
  rows: { height: number; cells: SlideCell[] }[]
}

const SIDES: Record<Side, [own: string, styled: string]> = {
  top: ['lnT', 'top'],
  right: ['lnR', 'right'],
  bottom: ['lnB', 'bottom'],
  left: ['lnL', 'left'],
}

export function readTable(
  table: XmlNode,
  { tableStyles, textStyle }: ShapeSource,
  around: SlideSurroundings,
): SlideTable {
  const properties = descend(table, 'tblPr')
  const id = descend(properties, 'tableStyleId')?.text
  const style = tableStyles?.children.find(({ attributes }) => attributes.styleId === id)
  const has = (name: string): boolean => /^(1|true)$/.test(properties?.attributes[name] ?? '')
  const rows = childrenOf(table, 'tr')
  const count = childrenOf(descend(table, 'tblGrid'), 'gridCol').length

  /** The parts of the style that hold for a cell, the strongest first. */
  const partsFor = (row: number, column: number): XmlNode[] => {
    const body = row - (has('firstRow') ? 1 : 0)
    const names = [
      has('firstRow') && row === 0 && 'firstRow',
      has('lastRow') && row === rows.length - 1 && 'lastRow',
      has('firstCol') && column === 0 && 'firstCol',
      has('lastCol') && column === count - 1 && 'lastCol',
      has('bandRow') && body >= 0 && (body % 2 ? 'band2H' : 'band1H'),
      has('bandCol') && (column % 2 ? 'band2V' : 'band1V'),
      'wholeTbl',
    ]
    return names.flatMap((name) => (name && descend(style, name)) || [])
  }

  return {
    widths: childrenOf(descend(table, 'tblGrid'), 'gridCol').map(({ attributes }) => pixels(attributes.w)),
    rows: rows.map((row, rowIndex) => ({
      height: pixels(row.attributes.h),
      cells: childrenOf(row, 'tc').flatMap((cell, column): SlideCell[] => {
        const { gridSpan, rowSpan, hMerge, vMerge } = cell.attributes
        if (hMerge === '1' || vMerge === '1') return []
        const own = descend(cell, 'tcPr')
        const parts = partsFor(rowIndex, column)
        const styled = parts.map((part) => descend(part, 'tcStyle'))
        const texts = parts.map((part) => descend(part, 'tcTxStyle'))
        const color = texts.map((part) => readColor(part, around.theme)).find((one) => one)
        const lines = Object.entries(SIDES).map(([side, [ownName, name]]) => {
          const ownLine = descend(own, ownName)
          const inner = side === 'top' && rowIndex > 0 ? 'insideH' : side === 'left' && column > 0 ? 'insideV' : name
          const given = styled.map((part) => descend(part, 'tcBdr', inner, 'ln')).find((one) => one)
          return [side, readLine(ownLine ?? given, around)]
        })
        // cells name the insets of their text in their own way
        const { marL, marR, marT, marB, anchor } = own?.attributes ?? {}
        const body: XmlNode = {
          name: 'bodyPr',
          text: '',
          children: [],
          attributes: clean({ lIns: marL, rIns: marR, tIns: marT, bIns: marB, anchor }),
        }
        return [
          {
            text: readText(descend(cell, 'txBody'), { levels: [textStyle], bodies: [body], color }, around),
            fill:
              readFill(own, around) ?? styled.map((part) => readFill(descend(part, 'fill'), around)).find((one) => one),
            lines: Object.fromEntries(lines) as SlideCell['lines'],
            columns: Number(gridSpan) || 1,
            rows: Number(rowSpan) || 1,
            isBold: texts.some((part) => part?.attributes.b === 'on'),
          },
        ]
      }),
    })),
  }
}

const clean = (values: Record<string, string | undefined>): Record<string, string> =>
  Object.fromEntries(Object.entries(values).filter((entry): entry is [string, string] => entry[1] !== undefined))
