/** How cells look, as far as the reader of tables leaves it out: their fonts, borders and places. */
import type { CSSProperties } from 'react'
import { type Theme, tinted } from '../office/colors'
import { fontStack } from '../office/fonts'
import { childrenOf, descend, findAll, isOn, type XmlNode } from '../office/xml'
import { countedFormat } from './countedFormats'
import { columnIndex } from './layout'
import { PALETTE } from './palette'
import { readRuns, type ReadRuns } from './richText'

export interface CellLook extends CSSProperties {
  /** In the middle of the cell and the empty ones of the same look beside it. */
  isCentredAcross?: boolean
  /** Of the words themselves, when they don't run from left to right. */
  standing?: CSSProperties
}

/** Letters are a little larger than in the file, as everything in a sheet. */
export const FONT_SCALE = 13 / 11

const COLORS = ['lt1', 'dk1', 'lt2', 'dk2', 'accent1', 'accent2', 'accent3', 'accent4', 'accent5', 'accent6']

interface Colors {
  theme: Theme
  palette: readonly string[]
}

function colorOf(node: XmlNode | undefined, { theme, palette }: Colors): string | undefined {
  const { rgb, theme: themed, tint, indexed } = node?.attributes ?? {}
  if (rgb) return `#${rgb.slice(-6)}`
  const named = themed === undefined ? undefined : theme[COLORS[Number(themed)] ?? '']
  if (named) return tinted(named, Number(tint) || 0)
  return palette[Number(indexed)]
}

function fontLook(font: XmlNode | undefined, colors: Colors): CellLook {
  const lines = [isOn(descend(font, 'u')) && 'underline', isOn(descend(font, 'strike')) && 'line-through']
  const size = Number(descend(font, 'sz')?.attributes.val ?? 11)
  return {
    ...(isOn(descend(font, 'b')) && { fontWeight: 600 }),
    ...(isOn(descend(font, 'i')) && { fontStyle: 'italic' }),
    ...(lines.some(Boolean) && { textDecoration: lines.filter(Boolean).join(' ') }),
    fontSize: Math.round(size * FONT_SCALE * 10) / 10,
    fontFamily: fontStack([(descend(font, 'name') ?? descend(font, 'rFont'))?.attributes.val]),
    color: colorOf(descend(font, 'color'), colors),
  }
}

const WIDTHS: Record<string, string> = {
  medium: '2px solid',
  thick: '3px solid',
  double: '3px double',
  dashed: '1px dashed',
  dotted: '1px dotted',
}

function borderLook(border: XmlNode | undefined, colors: Colors): CellLook {
  const side = (name: string): string | undefined => {
    const line = descend(border, name)
    const style = line?.attributes.style
    return style && style !== 'none'
      ? `${WIDTHS[style] ?? '1px solid'} ${colorOf(descend(line, 'color'), colors) ?? '#000'}`
      : undefined
  }
  // neighbours share their lines
  const [right, bottom, left, top] = ['right', 'bottom', 'left', 'top'].map(side)
  return {
    ...(right && { borderRight: right }),
    ...(bottom && { borderBottom: bottom }),
    ...(left && { borderLeft: left }),
    ...(top && { borderTop: top }),
  }
}

const ACROSS: Record<string, CellLook['justifyContent']> = {
  left: 'start',
  center: 'center',
  centerContinuous: 'center',
  right: 'end',
}
const DOWN: Record<string, CellLook['alignItems']> = { top: 'start', center: 'center', justify: 'start' }

/**
 * Of words that run down or up. Those that only lean are easier to read as they are.
 * @param rotation in degrees upwards, from 91 on downwards; 255: the letters stand below one another
 */
export function standingLook(rotation: number): CellLook {
  const fitted = { maxHeight: '100%' }
  if (rotation === 255)
    return {
      standing: {
        ...fitted,
        flex: 'none',
        width: '1em',
        lineHeight: 1.2,
        whiteSpace: 'pre-wrap',
        wordBreak: 'break-all',
      },
    }
  const degrees = rotation > 90 ? 90 - rotation : rotation
  if (Math.abs(degrees) <= 45) return {}
  const turn = degrees > 0 ? '180deg' : undefined
  return { standing: { ...fitted, writingMode: 'vertical-rl', textOrientation: 'sideways', rotate: turn } }
}

function placeLook(alignment: XmlNode | undefined): CellLook {
  const { horizontal = '', vertical = '', wrapText, indent, textRotation } = alignment?.attributes ?? {}
  return {
    ...(ACROSS[horizontal] && { justifyContent: ACROSS[horizontal], textAlign: ACROSS[horizontal] as 'start' }),
    ...(horizontal === 'centerContinuous' && { isCentredAcross: true }),
    ...(DOWN[vertical] && { alignItems: DOWN[vertical] }),
    ...(/^(1|true)$/.test(wrapText ?? '') && { whiteSpace: 'pre-wrap', overflowWrap: 'anywhere', lineHeight: 1.35 }),
    ...(Number(indent) > 0 && { paddingInline: 6 + Number(indent) * 10 }),
    ...standingLook(Number(textRotation) || 0),
  }
}

function fillOf(fill: XmlNode, colors: Colors): string | undefined {
  const pattern = descend(fill, 'patternFill')
  return pattern?.attributes.patternType === 'solid' ? colorOf(descend(pattern, 'fgColor'), colors) : undefined
}

/** The looks that a workbook's cells choose from, with what fills cells of each and how it writes figures. */
export function readLooks(
  styles: XmlNode | undefined,
  theme: Theme,
): { looks: CellLook[]; fills: (string | undefined)[]; formats: (string | undefined)[]; readRuns: ReadRuns } {
  const own = childrenOf(descend(styles, 'colors', 'indexedColors'), 'rgbColor')
  const palette = own.map(({ attributes }) => `#${(attributes.rgb ?? '').slice(-6)}`)
  const colors = { theme, palette: palette.length > 0 ? palette : PALETTE }
  const fonts = childrenOf(descend(styles, 'fonts'), 'font').map((font) => fontLook(font, colors))
  const borders = childrenOf(descend(styles, 'borders'), 'border').map((border) => borderLook(border, colors))
  const fills = childrenOf(descend(styles, 'fills'), 'fill').map((fill) => fillOf(fill, colors))
  const formats = childrenOf(descend(styles, 'cellXfs'), 'xf')
  const defined = new Map(
    findAll(descend(styles, 'numFmts'), 'numFmt').map(({ attributes }) => [attributes.numFmtId, attributes.formatCode]),
  )
  return {
    looks: formats.map((format) => ({
      ...fonts[Number(format.attributes.fontId)],
      ...borders[Number(format.attributes.borderId)],
      ...placeLook(descend(format, 'alignment')),
    })),
    readRuns: readRuns((font) => fontLook(font, colors)),
    fills: formats.map(({ attributes }) => fills[Number(attributes.fillId)]),
    formats: formats.map(({ attributes: { numFmtId } }) => defined.get(numFmtId) ?? countedFormat(Number(numFmtId))),
  }
}

/** Which look each cell of a sheet has, row by row. */
export function readCellLooks(sheet: string, mostRows: number): number[][] {
  const rows: number[][] = []
  for (const [, attributes = ''] of sheet.matchAll(/<(?:\w+:)?c\s([^<>]*)>/g)) {
    const [, letters, row] = /\br="([A-Z]+)(\d+)"/.exec(attributes) ?? []
    const [, look] = /\bs="(\d+)"/.exec(attributes) ?? []
    if (!letters || !look) continue
    if (Number(row) > mostRows) break
    const looks = (rows[Number(row) - 1] ??= [])
    looks[columnIndex(letters)] = Number(look)
  }
  return rows
}
