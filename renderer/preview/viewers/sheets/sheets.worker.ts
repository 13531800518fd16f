/*
 * Reads a workbook away from the page's thread and answers questions about it. The file comes
 * first and is kept as the one open workbook, from which later questions take rows or copies. What
 * goes wrong while reading comes back as an answer, too.
 */
import { UnreadableFile, type Failure } from '../failure'
import type { Cell } from './cells'
import { copyCells, type CopiedCells } from './copyCells'
import type { RowsQuestion } from './SheetRows'
import { readWorkbook, type SheetArea, type Workbook } from './workbook'

export type SheetQuestion =
  | { file: Blob; extension: string; worksOut: boolean }
  | RowsQuestion
  | { sheet: number; copied: SheetArea }
export type SheetAnswer =
  | Omit<Workbook, 'rows'>
  | { rows: Cell[][]; sheet: number; from: number }
  | { copied: CopiedCells | undefined }
  | { failure: Failure; reason: string }

let workbook: Workbook | undefined

async function answerTo(question: SheetQuestion): Promise<SheetAnswer> {
  if ('copied' in question) return { copied: copy(question.sheet, question.copied) }
  if (!('file' in question)) {
    const { sheet, from, to } = question
    // Before a workbook has been read there are no rows. Sheet and start go back with them, so
    // that the asker knows which question this answers.
    return { rows: workbook?.rows(sheet, from, to) ?? [], sheet, from }
  }
  try {
    const data = new Uint8Array(await question.file.arrayBuffer())
    workbook = await readWorkbook(data, question.extension, question.worksOut)
    // A function can't be posted to another thread, so rows stays here.
    const { rows: _, ...answer } = workbook
    return answer
  } catch (error) {
    return { failure: error instanceof UnreadableFile ? error.reason : 'damaged', reason: String(error) }
  }
}

/** Undefined where it is more than fits into a text. */
function copy(sheet: number, area: SheetArea): CopiedCells | undefined {
  try {
    // The area includes its last row, while rows stops before the number it is given.
    return copyCells(workbook!.rows(sheet, area.top, area.bottom + 1), area, workbook!.sheets[sheet]!)
  } catch (error) {
    console.warn('The selected cells could not be copied:', error)
    return undefined
  }
}

self.onmessage = ({ data }: MessageEvent<SheetQuestion>) =>
  void answerTo(data).then((answer) => self.postMessage(answer))
