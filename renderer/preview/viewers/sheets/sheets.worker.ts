import { UnreadableFile, type Failure } from '../failure'
import type { Cell } from './cells'
import { readWorkbook, type Workbook } from './workbook'

export type SheetQuestion = { data: Uint8Array; extension: string } | { sheet: number; from: number; to: number }
export type SheetAnswer =
  | Pick<Workbook, 'sheets' | 'looks'>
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
    return { sheets: workbook.sheets, looks: workbook.looks }
  } catch (error) {
    return { failure: error instanceof UnreadableFile ? error.reason : 'damaged', reason: String(error) }
  }
}

self.onmessage = ({ data }: MessageEvent<SheetQuestion>) => self.postMessage(answerTo(data))
