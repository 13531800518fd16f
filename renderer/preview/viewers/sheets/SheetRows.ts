import type { Cell } from './cells'

/** Rows come in pieces of so many, and of so many cells. */
const PIECE = { rows: 100, cells: 10_000 }

export interface RowsQuestion {
  sheet: number
  from: number
  to: number
}

const keyOf = ({ sheet, from }: Pick<RowsQuestion, 'sheet' | 'from'>): string => `${sheet}/${from}`

/** The rows that the page has of a workbook. They are asked for piece by piece: what was only scrolled past never comes. */
export class SheetRows {
  private readonly pieces = new Map<string, Cell[][]>()
  private asked: RowsQuestion | undefined
  private next: RowsQuestion | undefined
  private isMissing = false

  /** @param columnCounts of the sheets */
  constructor(
    private readonly columnCounts: readonly number[],
    private readonly ask: (question: RowsQuestion) => void,
  ) {}

  /** Undefined while it is on its way. */
  at(sheet: number, row: number): Cell[] | undefined {
    const count = Math.max(1, Math.min(PIECE.rows, Math.floor(PIECE.cells / this.columnCounts[sheet]!)))
    const from = row - (row % count)
    const piece = this.pieces.get(keyOf({ sheet, from }))
    if (!piece) {
      this.isMissing = true
      this.want({ sheet, from, to: from + count })
      return undefined
    }
    // the reader will soon be there
    for (const near of [from + count, from - count])
      if (!this.asked && near >= 0) this.want({ sheet, from: near, to: near + count })
    return piece[row - from]
  }

  /** Answers whether rows were missing: they are to be drawn again, and ask for what they still miss. */
  take({ rows, ...piece }: { rows: Cell[][]; sheet: number; from: number }): boolean {
    this.pieces.set(keyOf(piece), rows)
    this.asked = undefined
    const { next, isMissing } = this
    this.next = undefined
    this.isMissing = false
    if (next) this.want(next)
    return isMissing
  }

  private want(question: RowsQuestion): void {
    if (this.pieces.has(keyOf(question))) return
    if (!this.asked) this.ask((this.asked = question))
    else if (keyOf(this.asked) !== keyOf(question)) this.next = question
  }
}
