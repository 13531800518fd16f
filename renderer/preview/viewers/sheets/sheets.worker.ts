import { UnreadableFile, type Failure } from '../failure'
import { type Cell, readWorkbook, type SheetInfo, type Workbook } from './workbook'

export type SheetQuestion = { data: Uint8Array; extension: string } | { sheet: number; from: number; to: number }
export type SheetAnswer =
  | { sheets: SheetInfo[]; hasDrawings: boolean }
  | { rows: Cell[][]; sheet: number; from: number }
  | { failure: Failure; reason: string }

let workbook: Workbook | undefined

function answerTo(question: SheetQuestion): SheetAnswer {
  if (!('data' in question)) {
    const { sheet, from, to } = question
    return { rows: workbook?.rows(sheet, from, to) ?? [], sheet, from }
  }
  try {
    workbook = readWorkbook(question.data, question.extension)
    return { sheets: workbook.sheets, hasDrawings: workbook.hasDrawings }
  } catch (error) {
    return { failure: error instanceof UnreadableFile ? error.reason : 'damaged', reason: String(error) }
  }
}

self.onmessage = ({ data }: MessageEvent<SheetQuestion>) => self.postMessage(answerTo(data))
