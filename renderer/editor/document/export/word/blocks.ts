/*
 * Builds Word paragraphs and tables from the editor's JSON. BlockWriter.write hands each node to
 * writeBlock, which picks a method by type; containers such as quotes and cells call back into it
 * with a Place, so that looks and paragraph options reach the blocks within. Text and pictures go
 * through writeRuns with the pictures loaded beforehand, which lets the whole walk run without
 * waiting. The one thing that changes on the way is the number of lists counted so far, so a
 * writer belongs to one document.
 */
import type { JSONContent } from '@tiptap/core'
import {
  type IBorderOptions,
  type IParagraphOptions,
  type NumberingDefinition,
  Paragraph,
  Table,
  TableCell,
  TableRow,
  TextRun,
} from 'docx'
import { indentLevel } from '../../indentLevel'
import { highlightCodeLines } from './highlightCodeLines'
import { isPicture, type Pictures } from './pictures'
import { type Look, writeRuns } from './runs'
import {
  AFTER_ITEM,
  AFTER_PARAGRAPH,
  bodySpacing,
  BULLETS,
  CODE_FONT,
  COLORS,
  INDENT,
  LINE,
  numbersFrom,
  points,
  SIZES,
  spacingOf,
} from './theme'

type Block = Paragraph | Table

/**
 * Word measures borders in eighths of a point: 6 is 0.75 pt.
 */
const line = (color: string, size: number): IBorderOptions => ({ style: 'single', color, size, space: 1 })

/** Looks of quotes by their depth. */
const QUOTES = [
  { color: '4B5563', border: line('D1D5DB', 6), indent: 240 },
  { color: '6B7280', border: line('9CA3AF', 6), indent: 180 },
  { color: '9CA3AF', border: line('6B7280', 6), indent: 120 },
  { color: '9CA3AF', border: line('9CA3AF', 3), indent: 120 },
]

/**
 * Has a colour for each kind of CodePart; the plain text is white because writeCode shades its
 * lines black.
 */
const CODE_COLORS = {
  text: 'FFFFFF',
  comment: '22D3EE',
  keyword: '22D3EE',
  string: 'A3E635',
  number: 'FBBF24',
  function: 'F43F5E',
}
const CODE_BORDER = line('3F3F46', 1)

/**
 * Word's name for justified text is "both". A missing or unknown value finds nothing here, and the
 * alignment is then left to the place or the style.
 */
const ALIGNMENTS: Record<string, IParagraphOptions['alignment']> = {
  left: 'left',
  center: 'center',
  right: 'right',
  justify: 'both',
}

/** Where a block stands: what it adds to the words and paragraphs in it. */
interface Place {
  /**
   * Passed to writeRuns for the words.
   */
  look: Look
  paragraph?: IParagraphOptions
}
const BODY: Place = { look: { size: points(SIZES.body) } }

/**
 * Points with the same reference and instance are numbered on together; another instance of the
 * same definition begins anew.
 */
interface Count {
  reference: NumberingDefinition
  instance: number
}

/** Turns a document's blocks into those of Word. */
export class BlockWriter {
  /** Each numbered list has a count of its own. */
  private lists = 0

  constructor(private readonly pictures: Pictures) {}

  write(nodes: readonly JSONContent[] = [], place = BODY): Block[] {
    return nodes.flatMap((node) => this.writeBlock(node, place))
  }

  private writeBlock(node: JSONContent, place: Place): Block[] {
    switch (node.type) {
      case 'paragraph':
        return this.writeParagraph(node, place)
      case 'heading':
        return [this.writeHeading(node, place)]
      case 'bulletList':
      case 'orderedList':
        return this.writeList(node, 0)
      case 'blockquote':
        return this.writeQuote(node, 0)
      case 'codeBlock':
        return writeCode(node)
      case 'table':
        return this.writeTable(node)
      case 'horizontalRule':
        return [
          new Paragraph({
            children: [new TextRun({ text: '\u00A0', size: 1, color: 'FFFFFF' })],
            border: { bottom: line(COLORS.border, 6) },
            spacing: spacingOf(AFTER_PARAGRAPH, 120),
          }),
        ]
      default:
        // The place's options come after the body spacing, so a picture in a table cell takes the
        // spacing of the cell.
        if (isPicture(node))
          return [new Paragraph({ spacing: bodySpacing, ...place.paragraph, children: this.runs([node], place) })]
        // An unknown node is unwrapped: its children are written as if they stood here, and one
        // without children adds nothing.
        return this.write(node.content, place)
    }
  }

  private readonly runs = (nodes: readonly JSONContent[] | undefined, { look }: Place) =>
    writeRuns(nodes, look, this.pictures)

  /** A line break of the text begins a paragraph: Word then aligns the lines as the editor does. */
  private writeParagraph(node: JSONContent, place: Place): Block[] {
    const lines = splitAtBreaks(node.content)
    // Later spreads win: the spacing of a cell replaces the one set here, and the paragraph's own
    // alignment replaces that of the cell. Of the lines "a" and "b" only "b" keeps the space after
    // it.
    return lines.map(
      (content, index) =>
        new Paragraph({
          spacing: { ...bodySpacing, ...(index < lines.length - 1 && { after: 0 }) },
          ...place.paragraph,
          ...formOf(node),
          children: this.runs(content, place),
        }),
    )
  }

  /**
   * Takes only the alignment from its place, so a heading keeps its own size and spacing within a
   * quote or a cell. A missing level counts as 1, and one beyond the listed sizes gets the size of
   * the body.
   */
  private writeHeading(node: JSONContent, { paragraph }: Place): Paragraph {
    const level = Number(node.attrs?.level) || 1
    const look = { bold: true, size: points(SIZES.headings[level - 1] ?? SIZES.body) }
    return new Paragraph({
      heading: `Heading${level}` as IParagraphOptions['heading'],
      spacing: spacingOf(AFTER_PARAGRAPH, level === 1 ? 360 : level < 4 ? 320 : 240),
      alignment: paragraph?.alignment,
      ...formOf(node),
      children: this.runs(node.content, { look }),
    })
  }

  /**
   * @param outer the count of the numbered list around it
   * @param shift by how much the point around it is indented
   */
  private writeList({ type, attrs, content = [] }: JSONContent, depth: number, outer?: Count, shift = 0): Block[] {
    // There are three levels of indentation; a list at depth 3 or deeper stays at level 2 with
    // 1260 on the left.
    const level = Math.min(depth, 2)
    const count = type === 'orderedList' ? this.countFrom(Number(attrs?.start ?? 1), level, outer) : undefined
    const spacing = { after: AFTER_ITEM }
    return content.flatMap((item) => {
      const { content: blocks = [] } = item
      // Adds up on the way down: it is handed to the lists in this point as their shift, so they
      // move along with it.
      const indent = shift + indentLevel(item) * 2 * INDENT
      const left = [210, 810, 1260][level]! + indent
      // Only this one may go on with the count around it; a second numbered list in the same point
      // gets its own, or both would run on as one.
      const first = blocks.find(({ type: kind }) => kind === 'orderedList')
      return blocks.flatMap((block, index): Block[] => {
        if (block.type === 'bulletList' || block.type === 'orderedList')
          return this.writeList(block, depth + 1, block === first ? count : undefined, indent)
        // Other blocks, such as code or tables, are written as in the body, without the indent of
        // the point.
        if (block.type !== 'paragraph') return this.writeBlock(block, BODY)
        // The mark belongs to the first block. Its indent is left to the numbering unless the
        // point is shifted; a later paragraph has no mark and needs its left edge set, 810 at
        // level 1 without a shift. In a bullet list count is undefined, so the spread leaves
        // BULLETS in place.
        const form =
          index === 0
            ? { numbering: { reference: BULLETS, ...count, level }, ...(indent > 0 && { indent: { left } }) }
            : { indent: { left } }
        return [new Paragraph({ ...form, spacing, children: this.runs(block.content, { look: {} }) })]
      })
    })
  }

  /** The first list in a point is counted with the one around it, which lets it begin at 1 by itself. */
  private countFrom(start: number, level: number, outer?: Count): Count {
    // With two lists counted so far, a list that starts at 5 becomes instance 3 even if there is
    // one around it.
    return outer && start === 1 ? outer : { reference: numbersFrom(start, level), instance: ++this.lists }
  }

  /**
   * Quotes deeper than the fourth keep the last look but still move right by AFTER_ITEM for each
   * depth. Paragraphs without content are dropped, as they would show nothing but a pair of
   * quotation marks.
   */
  private writeQuote({ content = [] }: JSONContent, depth: number): Block[] {
    const { color, border, indent } = QUOTES[Math.min(depth, 3)]!
    const look = { italics: true, color }
    const paragraph = {
      indent: { left: indent + AFTER_ITEM * depth },
      border: { left: border },
      spacing: { after: depth === 0 ? AFTER_PARAGRAPH : AFTER_ITEM },
    }
    // A function, because the opening and the closing mark each need a TextRun of their own.
    const mark = () => (depth === 0 ? [new TextRun({ text: '"', italics: true, color, size: points(SIZES.body) })] : [])
    return content.flatMap((block): Block[] => {
      if (block.type === 'blockquote') return this.writeQuote(block, depth + 1)
      if (block.type !== 'paragraph') return this.writeBlock(block, { look, paragraph })
      if (!block.content?.length) return []
      return [new Paragraph({ ...paragraph, children: [...mark(), ...this.runs(block.content, { look }), ...mark()] })]
    })
  }

  private writeTable({ content = [] }: JSONContent): Block[] {
    // Rows without cells go first, so that index 0 below is the first row that is really written
    // and becomes the header.
    const rows = content.filter((row) => row.content?.length)
    if (rows.length === 0) return []
    const border = line(COLORS.border, 1)
    const outline = line(COLORS.border, 2)
    const table = new Table({
      width: { size: 100, type: 'pct' },
      borders: {
        top: outline,
        bottom: outline,
        left: outline,
        right: outline,
        insideHorizontal: border,
        insideVertical: border,
      },
      rows: rows.map(
        (row, index) =>
          new TableRow({
            tableHeader: index === 0,
            children: (row.content ?? []).map((cell) => this.writeCell(cell, index, border)),
          }),
      ),
    })
    // Word joins tables that follow each other directly; this paragraph keeps them apart.
    return [table, new Paragraph({ spacing: spacingOf(AFTER_PARAGRAPH, 120) })]
  }

  private writeCell({ type, attrs, content }: JSONContent, row: number, border: IBorderOptions): TableCell {
    const isHeader = row === 0 || type === 'tableHeader'
    // Row 0 has the header's fill, rows 2, 4 and so on are striped, rows 1, 3 and so on stay
    // plain. A tableHeader cell further down is filled and bold like those of row 0.
    const fill = isHeader ? COLORS.header : row % 2 === 0 ? COLORS.stripe : undefined
    const look = { size: points(SIZES.small), ...(isHeader && { bold: true }) }
    const alignment = ALIGNMENTS[String(attrs?.align)]
    const blocks = this.write(content, { look, paragraph: { spacing: spacingOf(0, LINE), alignment } })
    // A missing or zero span counts as 1. A cell without blocks gets an empty paragraph, since
    // Word takes a cell without one for a damaged file.
    return new TableCell({
      columnSpan: Number(attrs?.colspan) || 1,
      rowSpan: Number(attrs?.rowspan) || 1,
      margins: { top: 120, bottom: 120, left: 120, right: 120 },
      borders: { top: border, bottom: border, left: border, right: border },
      ...(fill && { shading: { type: 'clear', color: 'auto', fill } }),
      children: blocks.length > 0 ? blocks : [new Paragraph('')],
    })
  }
}

/** Lines between two breaks that follow each other are left out. */
function splitAtBreaks(content: readonly JSONContent[] = []): JSONContent[][] {
  const lines: JSONContent[][] = [[]]
  for (const node of content) {
    if (node.type === 'hardBreak') lines.push([])
    else lines.at(-1)!.push(node)
  }
  // At least one line is returned, so an empty paragraph of the editor remains an empty line in
  // Word.
  const filled = lines.filter((nodes) => nodes.length > 0)
  return filled.length > 0 ? filled : [[]]
}

/**
 * Leaves out what the block doesn't set: a key with undefined would wipe out the place's value
 * when this is spread over it.
 */
function formOf(block: JSONContent): IParagraphOptions {
  const indent = indentLevel(block)
  const alignment = ALIGNMENTS[String(block.attrs?.textAlign)]
  return { ...(alignment && { alignment }), ...(indent > 0 && { indent: { left: indent * 2 * INDENT } }) }
}

/**
 * Word gets a paragraph for each line; only the first has a top border and only the last a bottom
 * one, so together they look like one box.
 */
function writeCode({ content, attrs }: JSONContent): Paragraph[] {
  const code = content?.map(({ text = '' }) => text).join('') ?? ''
  const language = String(attrs?.language ?? '')
  const lines = highlightCodeLines(code, language)
  if (language) lines.unshift([{ text: `// ${language}`, kind: 'comment' }])
  return lines.map(
    (parts, index) =>
      new Paragraph({
        spacing: { before: 0, after: index === lines.length - 1 ? AFTER_PARAGRAPH : 0 },
        indent: { left: INDENT, right: INDENT },
        shading: { type: 'clear', color: 'auto', fill: '000000' },
        border: {
          left: CODE_BORDER,
          right: CODE_BORDER,
          ...(index === 0 && { top: CODE_BORDER }),
          ...(index === lines.length - 1 && { bottom: CODE_BORDER }),
        },
        children: parts.map(
          ({ text, kind }) =>
            new TextRun({
              text,
              font: CODE_FONT,
              size: points(SIZES.small),
              color: CODE_COLORS[kind],
              italics: kind === 'comment',
              bold: kind === 'keyword',
            }),
        ),
      }),
  )
}
