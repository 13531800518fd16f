/*
 * Turns a small part of Markdown into the bytes of a Word file. Blank lines cut the text into
 * blocks; a block becomes either one table or one paragraph for each of its lines. Headings, list
 * items, plain lines and table cells pass through the same splitter for bold text, and the packer
 * turns the finished tree into a buffer.
 */
import {
  AlignmentType,
  BorderStyle,
  Document,
  HeadingLevel,
  Packer,
  Paragraph,
  ShadingType,
  Table,
  TableCell,
  TableRow,
  TextRun,
  WidthType,
} from 'docx'

/**
 * Indexed by the number of # marks less one: "#" is the title and "####" is heading 3. Five or
 * more marks find no entry, so that line becomes a paragraph without a heading style.
 */
const HEADINGS = [HeadingLevel.TITLE, HeadingLevel.HEADING_1, HeadingLevel.HEADING_2, HeadingLevel.HEADING_3]
const FONT = { ascii: 'Calibri', hAnsi: 'Calibri', eastAsia: 'Microsoft YaHei' }
/** In twentieths of a point: 2 cm. */
const MARGIN = { top: 1134, right: 1134, bottom: 1134, left: 1134 }
/**
 * Border sizes count eighths of a point, so 4 is half a point.
 */
const LINE = { style: BorderStyle.SINGLE, size: 4, color: 'C9CED6' }
/**
 * Text sizes are half-points and spacing is twentieths of a point: 28 means 14 pt, and 120 after
 * means 6 pt.
 */
const heading = (size: number, before: number) => ({
  run: { size, bold: true, color: '24324F', font: FONT },
  paragraph: { spacing: { before, after: 120 } },
})

/** A Word document from Markdown: headings, paragraphs, lists, tables and bold text. */
export function writeDocument(markdown: string): Promise<Buffer> {
  const blocks = markdown.trim().split(/\n{2,}/)
  const document = new Document({
    styles: {
      default: {
        document: { run: { size: 21, font: FONT }, paragraph: { spacing: { after: 100, line: 310 } } },
        title: { ...heading(40, 0), paragraph: { alignment: AlignmentType.CENTER, spacing: { after: 360 } } },
        heading1: heading(28, 260),
        heading2: heading(25, 220),
        heading3: heading(23, 200),
      },
    },
    sections: [{ properties: { page: { margin: MARGIN } }, children: blocks.flatMap(writeBlock) }],
  })
  return Packer.toBuffer(document)
}

function writeBlock(block: string): (Paragraph | Table)[] {
  const lines = block.split('\n')
  // The line of dashes under the header has only these characters and is dropped, which leaves the
  // header as row 0.
  if (block.startsWith('|')) return [writeTable(lines.filter((line) => !/^[|\s:-]+$/.test(line)))]
  return lines.map((line) => {
    const [, marks = '', title = ''] = /^(#+) (.*)/.exec(line) ?? []
    if (marks) return new Paragraph({ heading: HEADINGS[marks.length - 1], children: writeText(title) })
    if (/^[-*] /.test(line)) return new Paragraph({ bullet: { level: 0 }, children: writeText(line.slice(2)) })
    // The number stays in the text as typed; only the hanging indent makes the line look like a
    // list item.
    const isNumbered = /^\d+\. /.test(line)
    return new Paragraph({ children: writeText(line), ...(isNumbered && { indent: { left: 700, hanging: 280 } }) })
  })
}

/**
 * Splitting at the marks puts bold text at odd places: "a **b** c" gives "a ", "b", " c".
 */
const writeText = (text: string): TextRun[] =>
  text.split('**').map((part, index) => new TextRun({ text: part, bold: index % 2 === 1 }))

function writeTable(lines: string[]): Table {
  const cells = lines.map((line) =>
    line
      .replace(/^\||\|$/g, '')
      .split('|')
      .map((cell) => cell.trim()),
  )
  // The longest cell sets the weight of its column, with 4 as the least. Longest cells of 2 and 12
  // characters weigh 4 and 12, so the columns get 25 and 75 percent.
  const lengths = (cells[0] ?? []).map((_, column) => Math.max(...cells.map((row) => (row[column] ?? '').length), 4))
  const whole = lengths.reduce((sum, length) => sum + length, 0)
  const rows = cells.map(
    (row, index) =>
      new TableRow({
        tableHeader: index === 0,
        children: row.map(
          (cell, column) =>
            new TableCell({
              width: { size: Math.round(((lengths[column] ?? 0) / whole) * 100), type: WidthType.PERCENTAGE },
              ...(index === 0 && { shading: { type: ShadingType.CLEAR, fill: 'E8EEF7' } }),
              margins: { top: 60, bottom: 60, left: 120, right: 120 },
              children: [new Paragraph({ spacing: { after: 0 }, children: writeText(cell) })],
            }),
        ),
      }),
  )
  const borders = { top: LINE, bottom: LINE, left: LINE, right: LINE, insideHorizontal: LINE, insideVertical: LINE }
  return new Table({ rows, borders, width: { size: 100, type: WidthType.PERCENTAGE } })
}
