import { UnreadableFile, type Failure } from '../failure'
import type { Cell } from './cells'
import type { RowsQuestion } from './SheetRows'
import { readWorkbook, type Workbook } from './workbook'

export type SheetQuestion = { file: Blob; extension: string; worksOut: boolean } | RowsQuestion
export type SheetAnswer =
  | Omit<Workbook, 'rows'>
  | { rows: Cell[][]; sheet: number; from: number }
  | { failure: Failure; reason: string }

let workbook: Workbook | undefined

async function answerTo(question: SheetQuestion): Promise<SheetAnswer> {
  if (!('file' in question)) {
    const { sheet, from, to } = question
    return { rows: workbook?.rows(sheet, from, to) ?? [], sheet, from }
  }
  try {
    const data = new Uint8Array(await question.file.arrayBuffer())
    workbook = await readWorkbook(data, question.extension, question.worksOut)
    const { rows: _, ...answer } = workbook
    return answer
  } catch (error) {
    return { failure: error instanceof UnreadableFile ? error.reason : 'damaged', reason: String(error) }
  }
}

self.onmessage = ({ data }: MessageEvent<SheetQuestion>) =>
  void answerTo(data).then((answer) => self.postMessage(answer))
