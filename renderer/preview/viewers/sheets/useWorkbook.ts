import { useEffect, useState } from 'react'
import { UnreadableFile } from '../failure'
import type { ViewerProps } from '../viewers'
import type { Cell } from './cells'
import { SheetRows } from './SheetRows'
import type { SheetAnswer, SheetQuestion } from './sheets.worker'
import type { Workbook } from './workbook'

export interface OpenWorkbook extends Omit<Workbook, 'rows'> {
  /** Undefined while it is on its way. */
  rowAt: (sheet: number, row: number) => Cell[] | undefined
}

/** The table stays in a worker; the page gets the rows that it draws. */
export function useWorkbook({ data, ext, onDrawn, onFail }: ViewerProps): OpenWorkbook | undefined {
  const [workbook, setWorkbook] = useState<OpenWorkbook>()
  useEffect(() => {
    const worker = new Worker(new URL('./sheets.worker.ts', import.meta.url), { type: 'module' })
    const ask = (question: SheetQuestion): void => worker.postMessage(question)
    let rows: SheetRows | undefined
    worker.onmessage = ({ data: answer }: MessageEvent<SheetAnswer>) => {
      if ('failure' in answer) {
        console.warn('A table could not be read:', answer.reason)
        return onFail(new UnreadableFile(answer.failure))
      }
      if ('rows' in answer) {
        if (rows?.take(answer)) setWorkbook((current) => current && { ...current })
        return
      }
      const opened = new SheetRows(
        answer.sheets.map(({ columnCount }) => columnCount),
        ask,
      )
      rows = opened
      setWorkbook({ ...answer, rowAt: (sheet, row) => opened.at(sheet, row) })
      onDrawn()
    }
    worker.onerror = (event) => onFail(event.error ?? event.message)
    ask({ file: data, extension: ext })
    return () => worker.terminate()
  }, [data, ext, onDrawn, onFail])
  return workbook
}
