/** Cells whose letters don't all look alike, such as those of "10³". */
import type { CellObject, WorkSheet } from '@e965/xlsx'
import type { CSSProperties } from 'react'
import { childrenOf, descend, readXml, type XmlNode } from '../office/xml'
import { rowsOf } from './cells'
import { columnIndex } from './layout'

export interface TextRun {
  text: string
  look?: CSSProperties
}

/** Undefined where all letters are alike. */
export type ReadRuns = (cell: CellObject) => TextRun[] | undefined

/** A letter has what its own font says, and nothing of the cell's. */
export const runLook = (font: CSSProperties, place?: 'super' | 'sub'): CSSProperties => ({
  fontWeight: 400,
  fontStyle: 'normal',
  ...font,
  ...(place && { verticalAlign: place, fontSize: Number(font.fontSize) * 0.65 || '0.65em', lineHeight: 0 }),
})

const PLACES: Record<string, 'super' | 'sub'> = { superscript: 'super', subscript: 'sub' }

/** @param lookOf what letters of a font look like */
export const readRuns =
  (lookOf: (font: XmlNode) => CSSProperties): ReadRuns =>
  ({ r: xml }) =>
    typeof xml === 'string' && /<(?:\w+:)?r[\s>]/.test(xml)
      ? childrenOf(readXml(`<si>${xml}</si>`), 'r').map((run) => {
          const font = descend(run, 'rPr')
          const place = PLACES[descend(font, 'vertAlign')?.attributes.val ?? '']
          return { text: descend(run, 't')?.text ?? '', look: font && runLook(lookOf(font), place) }
        })
      : undefined

/** The reader of tables drops the looks of texts that stand in their cells. */
export function takeInlineTexts(sheet: WorkSheet | undefined, xml: string): void {
  if (!/<(?:\w+:)?is>\s*<(?:\w+:)?r[\s>]/.test(xml)) return
  const [first = '', ...texts] = xml.split(/<(?:\w+:)?is>/)
  const rows = rowsOf(sheet)
  let before = first
  for (const text of texts) {
    const [, letters, row] = /\br="([A-Z]+)(\d+)"[^<]*$/.exec(before.slice(-200)) ?? []
    const cell = letters && rows[Number(row) - 1]?.[columnIndex(letters)]
    if (cell) cell.r = text.split(/<\/(?:\w+:)?is>/, 1)[0]
    before = text
  }
}
