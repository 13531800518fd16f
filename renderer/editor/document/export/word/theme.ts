/** The look of exported Word files: sizes in points, distances in twentieths of a point, lines in 240ths. */
import type { IParagraphOptions, IRunOptions, NumberingDefinition } from 'docx'

export const SIZES = { headings: [24, 20, 18, 16, 18, 18], body: 16, small: 14 } as const

export const COLORS = {
  text: '0F172A',
  link: '3B82F6',
  note: '0066CC',
  code: '1F2937',
  codeShade: 'E5E7EB',
  header: 'F3F4F6',
  stripe: 'F9FAFB',
  border: 'E5E7EB',
} as const

export const FONT = { ascii: 'Calibri', hAnsi: 'Calibri', eastAsia: 'Microsoft YaHei' }
export const CODE_FONT = { ascii: 'Courier New', hAnsi: 'Courier New', eastAsia: 'Microsoft YaHei' }

export const AFTER_PARAGRAPH = 270
export const AFTER_ITEM = 180
export const LINE = 280
/** Of a list, a quote, or a level of indentation. */
export const INDENT = 240

/** A run size is written in half points. */
export const points = (size: number): number => size * 2

/** Without its rule some programs take the height of a line as fixed, and cut off what is higher. */
export const spacingOf = (after: number, line: number) =>
  ({ before: 0, after, line, lineRule: 'auto' }) satisfies IParagraphOptions['spacing']

export const bodySpacing = spacingOf(AFTER_PARAGRAPH, LINE)

const NUMBERS = 'my-numbered-list'
export const BULLETS = 'my-bullet-points'

const LEFT = [210, 810, 1260]

const level = (depth: number, format: string, text: string, hanging: number, run: IRunOptions, restart?: number) => ({
  level: depth,
  format: format as 'decimal',
  text,
  alignment: 'left' as const,
  start: 1,
  ...(restart && { levelRestart: restart }),
  style: { paragraph: { indent: { left: LEFT[depth]!, hanging }, spacing: { after: AFTER_ITEM } }, run },
})

const number: IRunOptions = { size: points(16), font: FONT }
const bullet = (size: number): IRunOptions => ({ size: points(size), font: 'Symbol' })

export const numbering = {
  config: [
    {
      reference: BULLETS,
      levels: [
        level(0, 'bullet', '⚫', 180, bullet(10)),
        level(1, 'bullet', '○', 280, bullet(16)),
        level(2, 'bullet', '■', 225, bullet(16)),
      ],
    },
  ],
}

/** The numbers of a list that begins with `start` at its depth. That one is written in digits at any depth: it may be a year. */
export const numbersFrom = (start: number, depth: number): NumberingDefinition => ({
  reference: start === 1 ? NUMBERS : `${NUMBERS}-${depth}-${start}`,
  levels: [
    level(0, 'decimal', '%1.', 180, number),
    level(1, 'lowerLetter', '%2.', 225, number, 1),
    level(2, 'lowerRoman', '%3.', 325, number, 2),
  ].map((one) => (one.level === depth && start !== 1 ? { ...one, start, format: 'decimal' } : one)),
})

const heading = (depth: number, line: number) => ({
  id: `CustomHeading${depth}`,
  name: `Custom Heading ${depth}`,
  basedOn: `Heading${depth}`,
  next: 'Normal',
  run: { font: FONT, size: points(SIZES.headings[depth - 1]!), bold: true, color: COLORS.text },
  paragraph: { spacing: spacingOf(AFTER_PARAGRAPH, line) },
})

export const styles = {
  default: {
    document: {
      run: { font: FONT, size: points(SIZES.body), color: COLORS.text },
      paragraph: { spacing: bodySpacing },
    },
  },
  paragraphStyles: [heading(1, 360), heading(2, 320), heading(3, 320)],
}
