/*
 * Turns the font, palette, look and format records of an older workbook into styles, and finds
 * which look each cell has. Records refer to one another by their position: a cell names a look, a
 * look names a font and a format, and both name colours. The lists returned must therefore keep
 * the order of the records, gaps included. Fonts have to be read before looks, which take them in
 * as their base.
 */
import { fontStack } from '../../office/fonts'
import { type CellLook, FONT_SCALE, standingLook } from '../cellLooks'
import { countedFormat } from '../countedFormats'
import { PALETTE } from '../palette'
import { type OldRecord, readShortText, RECORD } from './records'

/** The first colour that a workbook may choose. */
const FIRST = 8

function readPalette(records: readonly OldRecord[]): string[] {
  const own = records.find(({ id }) => id === RECORD.palette)?.data
  // Both palettes begin with colour 8, so callers subtract FIRST: colour 10 is entry 2. Smaller
  // numbers miss the list and give undefined.
  if (!own) return PALETTE.slice(FIRST)
  // A count of two bytes, then four bytes for each colour, of which the first three are red, green
  // and blue.
  return Array.from({ length: own.getUint16(0, true) }, (_, index) => {
    const channels = [0, 1, 2].map((channel) =>
      own
        .getUint8(2 + index * 4 + channel)
        .toString(16)
        .padStart(2, '0'),
    )
    return `#${channels.join('')}`
  })
}

/**
 * Indexed by the alignment number of a look; an empty text means that no alignment is set.
 */
const ACROSS = ['', 'start', 'center', 'end', '', '', 'center']
const CENTRED_ACROSS = 6
const DOWN = ['start', 'center', 'end', 'start']
const LINES = ['', '1px solid', '2px solid', '1px dashed', '1px dotted', '3px solid', '3px double', '1px dotted']

export interface OldFont {
  look: CellLook
  /** Of raised and lowered letters. */
  place?: 'super' | 'sub'
}

/**
 * The answer is indexed by the font numbers in the file, which skip 4: the fifth font record lies
 * at 5. Without the gap, looks would take the wrong font from there on.
 */
export function readOldFonts(records: readonly OldRecord[]): (OldFont | undefined)[] {
  const palette = readPalette(records)
  const fonts = records
    .filter(({ id }) => id === RECORD.font)
    .map(({ data }): OldFont => {
      // Bit 2 is italic and bit 8 struck through. The size is in twentieths of a point: 220 means
      // 11, before scaling.
      const flags = data.getUint16(2, true)
      const lines = [data.getUint8(10) > 0 && 'underline', (flags & 8) > 0 && 'line-through'].filter(Boolean)
      const look = {
        fontSize: Math.round((data.getUint16(0, true) / 20) * FONT_SCALE * 10) / 10,
        fontFamily: fontStack([readShortText(data, 14)]),
        color: palette[data.getUint16(4, true) - FIRST],
        ...((flags & 2) > 0 && { fontStyle: 'italic' }),
        ...(data.getUint16(6, true) > 500 && { fontWeight: 600 }),
        ...(lines.length > 0 && { textDecoration: lines.join(' ') }),
      }
      // Numbers other than 1 and 2 leave the place undefined.
      return { look, place: ([undefined, 'super', 'sub'] as const)[data.getUint16(8, true)] }
    })
  // nobody counts the fourth
  return [...fonts.slice(0, 4), undefined, ...fonts.slice(4)]
}

export function readOldLooks(records: readonly OldRecord[], fonts: readonly (OldFont | undefined)[]): CellLook[] {
  const palette = readPalette(records)
  const colorOf = (index: number): string | undefined => palette[index - FIRST]
  return records
    .filter(({ id }) => id === RECORD.look)
    .map(({ data }): CellLook => {
      // One byte holds three settings: the lowest three bits say where text lies across, bit 8
      // wraps it, and the bits from 16 say where it lies down. So 0x1a gives 2, "center", wrapped,
      // and 1, "center" again.
      const place = data.getUint8(6)
      const [across, down] = [ACROSS[place & 7], DOWN[(place >> 4) & 7]]
      // Four styles of four bits each fill the lower half of the first number; the colours take
      // seven bits each, left and right above them, top and bottom in the second number.
      // 0x000a0001 is a left border of style 1 in colour 10.
      const [lines, more] = [data.getUint32(10, true), data.getUint32(14, true)]
      // Style 0 draws nothing. Styles beyond the list become a thin line, and colours outside the
      // palette black.
      const line = (style: number, color: number): string | undefined =>
        style ? `${LINES[style] ?? '1px solid'} ${colorOf(color) ?? '#000'}` : undefined
      const borders = {
        borderLeft: line(lines & 15, (lines >> 16) & 127),
        borderRight: line((lines >> 4) & 15, (lines >> 23) & 127),
        borderTop: line((lines >> 8) & 15, more & 127),
        borderBottom: line((lines >> 12) & 15, (more >> 7) & 127),
      }
      // The font comes first, so that the look's own settings win. Borders that are undefined are
      // taken out and leave no keys behind.
      return {
        ...fonts[data.getUint16(0, true)]?.look,
        ...(across && { justifyContent: across, textAlign: across as 'start' }),
        ...((place & 7) === CENTRED_ACROSS && { isCentredAcross: true }),
        ...(down && down !== 'end' && { alignItems: down }),
        ...((place & 8) > 0 && { whiteSpace: 'pre-wrap', overflowWrap: 'anywhere', lineHeight: 1.35 }),
        ...standingLook(data.getUint8(7)),
        ...Object.fromEntries(Object.entries(borders).filter(([, border]) => border)),
      }
    })
}

/** How figures of each look are written, where the file only counts the format. */
export function readOldFormats(records: readonly OldRecord[]): (string | undefined)[] {
  // Looks whose format the file spells out itself get undefined, but keep their place, so the list
  // runs parallel to that of readOldLooks.
  const own = new Set(records.filter(({ id }) => id === RECORD.format).map(({ data }) => data.getUint16(0, true)))
  return records
    .filter(({ id }) => id === RECORD.look)
    .map(({ data }) => data.getUint16(2, true))
    .map((format) => (own.has(format) ? undefined : countedFormat(format)))
}

/**
 * Each of these holds one cell: row, column and look, two bytes each, at the start.
 */
const ALONE = new Set<number>([
  RECORD.formula,
  RECORD.richText,
  RECORD.sharedText,
  RECORD.blank,
  RECORD.number,
  RECORD.text,
  RECORD.truth,
  RECORD.shortNumber,
])

/** Which look each cell of a sheet has, row by row. */
export function readOldCellLooks(records: readonly OldRecord[], mostRows: number): number[][] {
  // Rows and columns without a cell record stay holes, so readers must expect undefined.
  const rows: number[][] = []
  const set = (row: number, column: number, look: number): void => {
    if (row < mostRows) (rows[row] ??= [])[column] = look
  }
  for (const { id, data } of records) {
    const isRow = id === RECORD.numbers || id === RECORD.blanks
    if (!isRow && !ALONE.has(id)) continue
    const [row, column] = [data.getUint16(0, true), data.getUint16(2, true)]
    if (!isRow) set(row, column, data.getUint16(4, true))
    // several cells of a row in one record, with their numbers or without
    const size = id === RECORD.numbers ? 6 : 2
    // After row and column come the cells, and the last two bytes belong to none. Three blanks
    // take 4 + 6 + 2 = 12 bytes: the loop reads at 4, 6 and 8 and stops at 10. With numbers, each
    // step also passes over the four bytes of the figure.
    for (let at = 4; isRow && at + size <= data.byteLength - 2; at += size)
      set(row, column + (at - 4) / size, data.getUint16(at, true))
  }
  return rows
}
