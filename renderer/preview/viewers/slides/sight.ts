/** Texts and tables may go on far below the slide, where nobody sees them. Only what may show is laid out. */
import type { Paragraph, SlideText, TextRun } from './readText'

/** In pixels, rather too much. */
export interface Room {
  width: number
  height: number
}

/** Of the narrowest letters, as a share of their height. */
const NARROWEST = 0.2

/** How high a paragraph is at least. */
function leastOf({ runs, size, lineHeight }: Paragraph, width: number): number {
  let length = 0
  let smallest = runs.length > 0 ? Infinity : size
  for (const run of runs) {
    length += run.text.length * run.size * NARROWEST
    smallest = Math.min(smallest, run.size)
  }
  const line = typeof lineHeight === 'number' ? lineHeight * smallest : Number.parseFloat(lineHeight)
  return Math.max(1, Math.floor(length / Math.max(width, smallest))) * line
}

export const leastHeight = ({ paragraphs }: SlideText, width: number): number =>
  paragraphs.reduce((sum, paragraph) => sum + leastOf(paragraph, width), 0)

/** Where the text stands in the middle or at the end, its beginning is what can't be seen. */
export function cutToSight(text: SlideText, { width, height }: Room, anchor = text.anchor): SlideText {
  const { paragraphs } = text
  const heights = paragraphs.map((paragraph) => leastOf(paragraph, width))
  const spare = heights.reduce((sum, one) => sum + one, 0) - height
  if (spare <= 0) return text
  const first = { start: 0, center: spare / 2, end: spare }[anchor]
  let top = -first
  const seen = paragraphs.flatMap((paragraph, index) => {
    const own = heights[index]!
    const [from, to] = [Math.max(0, -top / own), Math.min(1, (height - top) / own)]
    top += own
    if (from >= 1 || to <= 0) return []
    return from === 0 && to === 1 ? [paragraph] : [{ ...paragraph, runs: cutRuns(paragraph.runs, from, to) }]
  })
  return { ...text, paragraphs: seen }
}

/** @param from as a share of all letters, like `to` */
function cutRuns(runs: TextRun[], from: number, to: number): TextRun[] {
  const count = runs.reduce((sum, { text }) => sum + text.length, 0)
  let at = 0
  return runs.flatMap((run) => {
    const start = at
    at += run.text.length
    const text = run.text.slice(Math.max(0, from * count - start), Math.max(0, to * count - start))
    return text ? [{ ...run, text }] : []
  })
}
